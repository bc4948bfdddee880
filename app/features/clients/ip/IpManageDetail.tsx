import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { LongRows } from '#/components/screen/LongRows';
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
import { gridRowsOf, IpCells } from './IpCells';
import { type IpAddressCell, searchCells } from './ipCells';
import { RangeHead } from './RangeHead';
import { useBindings } from './useBindings';
import { cellIdOf, useIpCells } from './useIpCells';
import { useIpClients } from './useIpClients';

/**
 * Shows the IP addresses of a range as a grid. A press on an address shows its clients below it. The user can bind one
 * address or all to their clients, and refuse clients without a bound address.
 */
export default function IpManageDetail({ route }: ScreenProps<'IpManageDetail'>) {
  const t = I18n.t;
  const { network, fromNimbo, pool, loadData } = route.params;
  const { key, query, range, edit, editClients, lookUp } = useIpCells(network, route.params.range);
  const isStatic = range.type === 'STATIC';
  useHeader({ title: range.remark || t('IpManageDetail.title'), subtitle: network.networkName });

  const kinds = useClientKinds(network).data?.data ?? [];
  const { data: cells = [], isLimitNet } = query.data ?? {};
  const [openId, setOpenId] = useState<string>();
  const openCell = cells.find((cell) => cellIdOf(cell) === openId);
  const openOrClose = (cell: IpAddressCell) => {
    pressedTop.current = topOf(gridRows.findIndex(({ cells: rowCells }) => rowCells?.includes(cell)));
    setOpenId(cell === openCell ? undefined : cellIdOf(cell));
    if (cell !== openCell) void lookUp(cell);
  };
  const { picker, actions } = useIpClients({
    network,
    isStatic,
    kinds,
    onChanged: ({ ip = '', mac }, change) =>
      editClients(ip, (client) => (client.mac === mac ? { ...client, ...change } : client)),
  });
  const bindings = useBindings({
    target: { network, pool, range },
    cells,
    isLimitNet,
    keys: key,
    edit,
    onChanged: loadData,
  });

  const lookOnly = lookOnlyNote(network);
  const nameAll = () =>
    navigate('IpManageBatchRemark', {
      network,
      fromNimbo: true,
      ipGroupType: isStatic ? 'static' : 'dhcp',
      staIplist: cells.filter(({ isGw, status }) => !isGw && (isStatic || status === 'online')),
      allStaType: kinds,
      reloadFunc: () => void query.refetch(),
    });
  const nameAction = { act: 'onekeyCommit', actName: t('IpManageDetail.onekeyCommit'), actFunc: nameAll };
  const bindAction = { act: 'oneKeyBind', actName: t('IpManageDetail.oneKeyBind'), actFunc: bindings.bindAll };
  const mainAction = isStatic ? nameAction : bindAction;
  const [isMore, setMore] = useState(false);
  const otherActions = [
    {
      act: 'configIpGroup',
      actName: t('IpManageDetail.configIpGroup'),
      actFunc: () => navigate('IpManageAdd', { network, fromNimbo, pool, loadData }),
    },
    { act: 'oneKeyUnbind', actName: t('IpManageDetail.oneKeyUnbind'), actFunc: bindings.unbindAll },
    isStatic ? bindAction : nameAction,
  ];

  const [view, setView] = useState<'ip' | 'sta'>('ip');
  const changeView = (nextView: typeof view) => {
    setView(nextView);
    const typeName = t(nextView === 'ip' ? 'IpManager.ipView' : 'IpManager.clientView');
    trackEvent(eventRecords.evClickIpViewType, { typeName }, { network, fromNimbo: true });
  };
  const [searchText, setSearchText] = useState('');
  const gridRows = gridRowsOf(searchCells(cells, searchText), view, openCell);
  /** The position of the row with the open address's clients, the only one without cells. */
  const detailsIndex = gridRows.findIndex((row) => !row.cells);
  const list = useRef<FlashListRef<(typeof gridRows)[number]>>(null);
  /** Returns how far a row stands below the upper edge of the list. */
  const topOf = (index: number) => {
    const { current } = list;
    const layout = current?.getLayout(index);
    return current && layout ? current.getFirstItemOffset() + layout.y - current.getAbsoluteLastScrollOffset() : 0;
  };
  const pressedTop = useRef(0);
  /**
   * Leaves the pressed row where it stood, since the next press may be aimed at an address near it. Scrolls only as far
   * as the details below it need.
   */
  const showDetails = async () => {
    const { current } = list;
    if (detailsIndex < 0 || !current) return;
    await current.scrollToIndex({ index: detailsIndex - 1, animated: false, viewOffset: -pressedTop.current });
    const { height = 0 } = current.getLayout(detailsIndex) ?? {};
    const hiddenHeight = topOf(detailsIndex) + height - current.getWindowSize().height;
    const offset = current.getAbsoluteLastScrollOffset() + Math.min(hiddenHeight, topOf(detailsIndex - 1));
    if (hiddenHeight > 0) current.scrollToOffset({ offset, animated: true });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when other details open
  useEffect(() => void showDetails(), [detailsIndex]);

  return (
    <ReadingScreen query={query} failure={t('IpManageDetail.notRead')} loading={<Skeleton />}>
      {() => (
        <Screen
          scroll={false}
          top={
            <>
              <Tabs
                value={view}
                onChange={changeView}
                tabs={[
                  { value: 'ip', label: t('IpManageDetail.ipView') },
                  { value: 'sta', label: t('IpManageDetail.staView') },
                ]}
              />
              <SearchField
                value={searchText}
                onChangeText={setSearchText}
                placeholder={t('IpManageShowStatus.ipSearchTip')}
                style={styles.search}
              />
            </>
          }
          foot={
            lookOnly ?? [
              <Button key="more" disabled={bindings.isBusy} onPress={() => setMore(true)}>
                {t('IpManageDetail.more')}
              </Button>,
              <Button
                key="main"
                type="primary"
                loading={bindings.isBinding}
                disabled={bindings.isBusy}
                onPress={mainAction.actFunc}
              >
                {mainAction.actName}
              </Button>,
            ]
          }
        >
          <LongRows
            ref={list}
            data={gridRows}
            extraData={openCell}
            keyExtractor={(row) => row.key}
            maintainVisibleContentPosition={{ disabled: true }}
            refreshing={query.isRefetching}
            onRefresh={() => void query.refetch()}
            ListHeaderComponent={
              <>
                {query.error ? <LateNotice tone="warning" text={t('components.notRenewed')} /> : null}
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
                  disabled={bindings.isBusy || isLimitNet === undefined || !!lookOnly}
                  onChange={bindings.askLimit}
                />
              </Rows>
            }
            renderRow={({ cells: rowCells }) => {
              if (rowCells) return <IpCells cells={rowCells} view={view} openCell={openCell} onPress={openOrClose} />;
              if (!openCell) return null;
              const { bindingOf, isBusy } = bindings;
              return (
                <AddressCard
                  cell={openCell}
                  isStatic={isStatic}
                  binding={bindingOf(openCell)}
                  isBusy={isBusy}
                  {...actions}
                />
              );
            }}
          />
          {picker}
          <ActionListSheet visible={isMore} actList={otherActions} onClosed={() => setMore(false)} />
        </Screen>
      )}
    </ReadingScreen>
  );
}

const styles = StyleSheet.create({
  search: { paddingVertical: space.m },
  limit: { paddingTop: space.m },
});
