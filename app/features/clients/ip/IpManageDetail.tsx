import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useClientKinds } from '#/model/clients/useClientKinds';
import { AddressCard } from './AddressCard';
import { IpCells, linesOf } from './IpCells';
import { type IpAddressCell, searchCells } from './ipCells';
import { RangeHead } from './RangeHead';
import { useBindings } from './useBindings';
import { idOf, useIpCells } from './useIpCells';
import { useIpClients } from './useIpClients';

/** Shows the addresses of a range with their clients and bindings. */
export default function IpManageDetail({ route }: ScreenProps<'IpManageDetail'>) {
  const t = I18n.t;
  const { network, fromNimbo, pool, range, loadData } = route.params;
  const isStatic = range.type === 'STATIC';
  useHeader({ title: range.remark || t('IpManageDetail.title'), subtitle: network.networkName });

  const { key, query, edit, editClients, lookUp } = useIpCells(network, range);
  const kinds = useClientKinds(network).data?.data ?? [];
  const { data: cells = [], isLimitNet } = query.data ?? {};
  const [openId, setOpenId] = useState<string>();
  const open = cells.find((cell) => idOf(cell) === openId);
  const press = (cell: IpAddressCell) => {
    setOpenId(cell === open ? undefined : idOf(cell));
    if (cell !== open) void lookUp(cell);
  };
  const { picker, actions } = useIpClients({
    network,
    isStatic,
    kinds,
    onChanged: ({ ip = '', mac }, change) =>
      editClients(ip, (client) => (client.mac === mac ? { ...client, ...change } : client)),
  });
  const bindings = useBindings({
    where: { network, pool, range },
    cells,
    isLimitNet,
    keys: key,
    edit,
    onChanged: loadData,
  });

  const nameAll = () =>
    navigate('IpManageBatchRemark', {
      network,
      fromNimbo: true,
      ipGroupType: isStatic ? 'static' : 'dhcp',
      staIplist: cells.filter(({ isGw, status }) => !isGw && (isStatic || status === 'online')),
      allStaType: kinds,
      reloadFunc: () => void query.refetch(),
    });
  const naming = { act: 'onekeyCommit', actName: t('IpManageDetail.onekeyCommit'), actFunc: nameAll };
  const binding = { act: 'oneKeyBind', actName: t('IpManageDetail.oneKeyBind'), actFunc: bindings.bindAll };
  const [main, other] = isStatic ? [naming, binding] : [binding, naming];
  const [isMore, setMore] = useState(false);
  const more = [
    {
      act: 'configIpGroup',
      actName: t('IpManageDetail.configIpGroup'),
      actFunc: () => navigate('IpManageAdd', { network, fromNimbo, pool, loadData }),
    },
    { act: 'oneKeyUnbind', actName: t('IpManageDetail.oneKeyUnbind'), actFunc: bindings.freeAll },
    other,
  ];

  const [view, setView] = useState<'ip' | 'sta'>('ip');
  const choose = (next: typeof view) => {
    setView(next);
    const typeName = t(next === 'ip' ? 'IpManager.ipView' : 'IpManager.clientView');
    trackEvent(eventRecords.evClickIpViewType, { typeName }, { network, fromNimbo: true });
  };
  const [typed, setTyped] = useState('');
  const lines = linesOf(searchCells(cells, typed), view, open);
  const details = lines.findIndex((line) => !line.cells);
  const list = useRef<FlashListRef<(typeof lines)[number]>>(null);
  useEffect(() => {
    if (details >= 0) void list.current?.scrollToIndex({ index: details, animated: true, viewPosition: 0.5 });
  }, [details]);

  return (
    <ReadingScreen query={query} failure={t('IpManageDetail.notRead')} loading={<Skeleton />}>
      {() => (
        <Screen
          scroll={false}
          top={
            <>
              <Tabs
                value={view}
                onChange={choose}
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
          foot={
            lookOnlyNote(network) ?? [
              <Button key="more" disabled={bindings.isBusy} onPress={() => setMore(true)}>
                {t('IpManageDetail.more')}
              </Button>,
              <Button
                key="main"
                type="primary"
                loading={bindings.isBinding}
                disabled={bindings.isBusy}
                onPress={main.actFunc}
              >
                {main.actName}
              </Button>,
            ]
          }
        >
          <LongRows
            ref={list}
            data={lines}
            extraData={open}
            keyExtractor={({ key: line }) => line}
            maintainVisibleContentPosition={{ disabled: true }}
            refreshing={query.isRefetching}
            onRefresh={() => void query.refetch()}
            ListHeaderComponent={
              <>
                {query.error ? (
                  <View style={styles.notice}>
                    <Notice tone="warning" text={t('components.notRenewed')} />
                  </View>
                ) : null}
                <RangeHead range={range} cells={cells} />
              </>
            }
            ListEmptyComponent={<Empty icon="fangdajing" title={t('IpManageDetail.noneFound')} />}
            ListFooterComponent={
              <Rows
                note={t(isLimitNet === undefined ? 'IpManageDetail.limitUnknown' : 'IpManageDetail.limitNote')}
                style={styles.limit}
              >
                <SwitchRow
                  title={t('IpManageDetail.limit')}
                  value={!!isLimitNet}
                  loading={bindings.isLimiting}
                  disabled={bindings.isBusy || isLimitNet === undefined}
                  onChange={bindings.askLimit}
                />
              </Rows>
            }
            renderRow={({ cells: row }) => {
              if (row) return <IpCells cells={row} view={view} open={open} onOpen={press} />;
              if (!open) return null;
              const { bindingOf, isBusy } = bindings;
              return (
                <AddressCard cell={open} isStatic={isStatic} binding={bindingOf(open)} isBusy={isBusy} {...actions} />
              );
            }}
          />
          {picker}
          <ActionListSheet visible={isMore} actList={more} onClosed={() => setMore(false)} />
        </Screen>
      )}
    </ReadingScreen>
  );
}

const styles = StyleSheet.create({
  search: { paddingVertical: space.m },
  notice: { paddingBottom: space.m },
  limit: { paddingTop: space.m },
});
