import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { OptionList } from '#/components/overlay/OptionList';
import { Surface } from '#/components/overlay/Surface';
import { Toast } from '#/components/overlay/Toast';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { Tabs } from '#/components/screen/Tabs';
import { space, type } from '#/components/theme';
import { cacuStartEndIpNum } from '#/core/helpers/ipv4';
import { navigate, type ScreenProps } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { unbindForbidNet } from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { getTypesNum } from '#/services/switch/cloud/ports';
import { AddressCard } from './AddressCard';
import { bind, boundIn, mayBind, unbind, unboundIn } from './bindings';
import { IpCells, Legend, linesOf } from './IpCells';
import {
  type CellClient,
  type CellList,
  getIpStaList,
  getSegAllIpList,
  type IpAddressCell,
  macsIn,
  refreshNetStaInfo,
} from './ipCells';
import { useIpClients } from './useIpClients';

const idOf = ({ isGw, ip }: IpAddressCell) => `${isGw}${ip}`;

const fits = ({ ip, mac, staList }: IpAddressCell, typed: string) => {
  const wanted = typed.trim().toLowerCase();
  const words = [ip, mac, ...staList.flatMap(({ clientAlias, mac: own }) => [clientAlias, own])];
  return words.some((word) => word?.toLowerCase().includes(wanted));
};

/** The addresses of one range: who is on them, and whose they are for good. */
export default function IpManageDetail({ route }: ScreenProps<'IpManageDetail'>) {
  const t = I18n.t;
  const { network, pool, range, loadData } = route.params;
  const isStatic = range.type === 'STATIC';
  const where = { network, pool, range };
  useHeader({ title: range.remark || t('IpManageDetail.title'), subtitle: network.networkName });

  const key = ['ipRange', network.lnid, `${range.id}`];
  const read = useRead(key, async () => {
    const refreshed = await refreshNetStaInfo(network);
    if (!refreshed.success) Toast.message(refreshed.msg);
    return getSegAllIpList(network, range);
  });
  const kinds = useRead(['clientKinds'], () => getTypesNum()).data?.data ?? [];
  const cells = read.data?.data ?? [];

  const [view, setView] = useState<'ip' | 'sta'>('ip');
  const [typed, setTyped] = useState('');
  const [openId, setOpenId] = useState<string>();
  const open = cells.find((cell) => idOf(cell) === openId);
  const edit = (change: (cell: IpAddressCell) => IpAddressCell) =>
    queryClient.setQueryData<CellList>(key, (now) => now && { ...now, data: now.data.map(change) });

  const look = useWrite(async (cell: IpAddressCell) => {
    const found = await getIpStaList(network, cell.mac);
    const known = new Map([...found].reverse().map((client) => [client.mac, client]));
    edit((one) => {
      if (idOf(one) !== idOf(cell)) return one;
      const staList = one.staList.map((client) => ({ ...client, ...known.get(client.mac), ip: cell.ip }));
      return { ...one, staList };
    });
  }, []);
  const press = (cell: IpAddressCell) => {
    const isClosing = cell === open;
    setOpenId(isClosing ? undefined : idOf(cell));
    if (!isClosing && cell.mac) look.run(cell);
  };
  const { picker, actions } = useIpClients({
    network,
    isStatic,
    kinds,
    onChanged: (client, change) => {
      const isIt = (one: CellClient) => one.mac === client.mac;
      edit((cell) =>
        cell.ip === client.ip
          ? { ...cell, staList: cell.staList.map((one) => (isIt(one) ? { ...one, ...change } : one)) }
          : cell,
      );
    },
  });

  const track = (isbind: boolean, isAll: boolean) =>
    trackEvent(eventRecords.evClickStaBindSet, { isbind, isAll }, { network, fromNimbo: true });
  const change = useWrite(
    async (some: IpAddressCell[], isBound: boolean, mac?: string) => {
      track(isBound, some.length > 1);
      if (isBound) await bind(where, some, mac);
      else await unbind(where, some);
      const ids = new Set(some.map(idOf));
      edit((cell) => (ids.has(idOf(cell)) ? { ...cell, isbinded: isBound } : cell));
      loadData?.();
      return isBound;
    },
    key,
    (isBound) => Toast.success(t(`IpManageDetail.${isBound ? 'bindSuccess' : 'unbindSuccess'}`)),
  );
  const changeAll = (some: IpAddressCell[], isBound: boolean) => {
    if (some.length) change.run(some, isBound);
    else Toast.message(t(`IpManageDetail.${isBound ? 'hasBindedAll' : 'hasUnbindALL'}`));
  };
  /** With several clients on the address the user says whose it is. */
  const bindOne = (cell: IpAddressCell) => {
    const macs = macsIn(cell.mac);
    if (macs.length < 2) return change.run([cell], true);
    ask({
      title: t('IpManageDetail.whose', { ip: cell.ip }),
      buttons: [
        ...macs.map((mac) => ({ text: mac, onPress: () => change.run([cell], true, mac) })),
        { text: t('common.cancel') },
      ],
    });
  };
  const bindingOf = (cell: IpAddressCell) => {
    if (cell.warnStatus === 'iparpdiff') {
      const label = t('IpManageShowStatus.clearBind');
      return isStatic ? undefined : { label, onPress: () => change.run([cell], false) };
    }
    if (!mayBind(cell)) return undefined;
    return cell.isbinded
      ? { label: t('IpManageShowStatus.unbind'), onPress: () => change.run([cell], false) }
      : { label: t('IpManageShowStatus.bind'), onPress: () => bindOne(cell) };
  };

  const limit = useWrite(
    async (enable: boolean) => {
      const { success, msg } = await callInTenant(network, () => unbindForbidNet(pool.sn ?? '', enable));
      if (!success) throw new Error(msg);
    },
    key,
    () => Toast.success(t('common.setSuccess')),
  );
  const askLimit = (enable: boolean) =>
    ask({
      title: t(enable ? 'IpManageDetail.limitOn' : 'IpManageDetail.limitOff'),
      message: t(enable ? 'IpManageDetail.limitOnText' : 'IpManageDetail.limitOffText'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => limit.run(enable) }],
    });

  const nameAll = () => {
    const some = cells.filter(({ isGw, status }) => !isGw && (isStatic || status === 'online'));
    const reloadFunc = () => void read.refetch();
    navigate('IpManageBatchRemark', {
      network,
      fromNimbo: true,
      ipGroupType: isStatic ? 'static' : 'dhcp',
      staIplist: some,
      allStaType: kinds,
      reloadFunc,
    });
  };
  const bindAll = () => changeAll(unboundIn(cells), true);
  const naming = { key: 'onekeyCommit', label: t('IpManageDetail.onekeyCommit'), onPress: nameAll };
  const binding = { key: 'oneKeyBind', label: t('IpManageDetail.oneKeyBind'), onPress: bindAll };
  const [main, other] = isStatic ? [naming, binding] : [binding, naming];
  const more = [
    {
      key: 'configIpGroup',
      label: t('IpManageDetail.configIpGroup'),
      onPress: () => navigate('IpManageAdd', { network, pool, loadData, fromNimbo: true }),
    },
    {
      key: 'oneKeyUnbind',
      label: t('IpManageDetail.oneKeyUnbind'),
      onPress: () => changeAll(boundIn(cells), false),
    },
    other,
  ];
  const showMore = () =>
    overlays.show({
      kind: 'element',
      render: (close) => (
        <Surface
          position="bottom"
          backdropOpacity={0.3}
          onBackdrop={close}
          onSwipe={close}
          label={t('IpManageDetail.more')}
        >
          <OptionList
            options={more.map((option) => ({
              ...option,
              onPress: () => {
                close();
                option.onPress();
              },
            }))}
            cancel={{ label: t('common.cancel'), onPress: close }}
          />
        </Surface>
      ),
    });

  const shown = typed.trim() ? cells.filter((cell) => fits(cell, typed)) : cells;
  const lines = linesOf(shown, view, open);
  const details = lines.findIndex((line) => !line.cells);
  const list = useRef<FlashListRef<(typeof lines)[number]>>(null);
  useEffect(() => {
    if (details >= 0) void list.current?.scrollToIndex({ index: details, animated: true, viewPosition: 0.5 });
  }, [details]);
  const isBusy = change.isBusy || limit.isBusy;
  if (!read.data) {
    return (
      <Screen>
        <Reading read={read} failure={t('IpManageDetail.notRead')}>
          {() => null}
        </Reading>
      </Screen>
    );
  }
  const total = cacuStartEndIpNum(range.startIp, range.endIp);
  const used = cells.filter(({ isGw, status }) => !isGw && status !== 'unUsed').length;
  const percent = total ? ((used / total) * 100).toFixed(1) : '0.0';
  const start = range.startIp.slice(0, range.startIp.lastIndexOf('.') + 1);
  return (
    <Screen
      scroll={false}
      top={
        <>
          <Tabs
            value={view}
            onChange={(next) => {
              setView(next);
              const typeName = t(next === 'ip' ? 'IpManager.ipView' : 'IpManager.clientView');
              trackEvent(eventRecords.evClickIpViewType, { typeName }, { network, fromNimbo: true });
            }}
            tabs={[
              { value: 'ip', label: t('IpManageDetail.ipView') },
              { value: 'sta', label: t('IpManageDetail.staView') },
            ]}
          />
          <SearchField
            value={typed}
            onChangeText={setTyped}
            placeholder={t('IpManageShowStatus.ipSearchTip')}
            style={styles.search}
          />
        </>
      }
      foot={[
        <Button key="more" disabled={isBusy} onPress={showMore}>
          {t('IpManageDetail.more')}
        </Button>,
        <Button key="main" type="primary" loading={change.isBusy} disabled={isBusy} onPress={main.onPress}>
          {main.label}
        </Button>,
      ]}
    >
      <LongRows
        ref={list}
        data={lines}
        extraData={open}
        keyExtractor={({ key: line }) => line}
        maintainVisibleContentPosition={{ disabled: true }}
        refreshing={read.isRefetching}
        onRefresh={() => void read.refetch()}
        ListHeaderComponent={
          <View style={styles.head}>
            <Card title={`${range.startIp} - ${range.endIp}`}>
              <Text style={type.text}>{t('IpManageDetail.usage', { used, total, percent })}</Text>
              <Legend isStatic={isStatic} />
              <Text style={type.note}>{t('IpManageDetail.ipNumTip', { start })}</Text>
            </Card>
          </View>
        }
        ListEmptyComponent={<Empty icon="fangdajing" title={t('IpManageDetail.noneFound')} />}
        ListFooterComponent={
          <Rows note={t('IpManageDetail.limitNote')} style={styles.limit}>
            <SwitchRow
              title={t('IpManageDetail.limit')}
              value={read.data.isLimitNet}
              loading={limit.isBusy}
              disabled={isBusy}
              onChange={askLimit}
            />
          </Rows>
        }
        renderRow={({ cells: row }) => {
          if (row) return <IpCells cells={row} view={view} open={open} onOpen={press} />;
          return open ? (
            <AddressCard cell={open} isStatic={isStatic} binding={bindingOf(open)} isBusy={isBusy} {...actions} />
          ) : null;
        }}
      />
      {picker}
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingVertical: space.m },
  head: { paddingBottom: space.m },
  limit: { paddingTop: space.m },
});
