import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { Figure } from '#/components/screen/Figure';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { back, navigate, type ScreenProps, setParams, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { getStaInfoList } from '#/features/clients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { buildTopoOldDataFromLayers } from '#/model/topology/topoInfo';
import { sumCounts } from '#/model/topology/typeCounts';
import { ToolboxMenu } from '../toolbox/ToolboxMenu';
import { askAtFirstSight } from './askAtFirstSight';
import { NetTopologyInfo, openDevices } from './NetTopologyInfo';
import { readNetwork } from './readNetwork';
import { Unsettled } from './Unsettled';

export type PageProps = ScreenProps<'NetInfoDetailTabs'> | ScreenProps<'NetInfoDetailTabsLocal'>;

/** What could not be read. */
const UNREAD = '–';

/** Everything on the open page that reads of this network, each for itself. */
const readAnew = ({ lnid }: NetworkRecord) =>
  queryClient.refetchQueries({ type: 'active', predicate: ({ queryKey }) => queryKey[1] === lnid });

export const leavePage = ({ key, params: { isGotoHome = true } }: PageProps['route']) =>
  isGotoHome ? navigate('HomeTabs') : back({ key });

/** How a network is, and what can be done about it. */
export function NetworkPage({ route }: PageProps) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  const { lnid } = network;
  const way = fromNimbo ? 'cloud' : 'site';

  const devices = useRead(['network', lnid, way], () => readNetwork(network, fromNimbo));
  const clients = useRead(['clients', lnid, `${fromNimbo}`, ''], () => {
    const read = () => getStaInfoList(network, fromNimbo);
    return fromNimbo ? read() : readAtMainDevice(network, read);
  });

  const leave = () => leavePage(route);
  useBackButton(leave);
  useHeader({
    title: network.networkName || t('domain.networkDetailPage'),
    subtitle: t(fromNimbo ? 'NetInfoDetail.throughCloud' : 'NetInfoDetail.onSite'),
    onBack: leave,
    right: { label: t('common.refreshing'), icon: 'shuaxing_new', onPress: () => void readAnew(network) },
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the route changes with its parameters
  useEffect(() => {
    setParams(route as ScreenProps<'NetInfoDetailTabs'>['route'], { onRefreshFunc: () => void readAnew(network) });
  }, []);

  const isRead = !!devices.data;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => {
    if (isRead) askAtFirstSight(network, fromNimbo);
  }, [isRead]);

  // What was known at the last visit stands there until the network has answered.
  const known = devices.data ?? (network.layers?.length ? network : undefined);
  const counts = known && sumCounts(known.layers ?? []);
  // An old number would be taken for that of now.
  const found = clients.error ? undefined : clients.data?.staList;
  const wired = found?.filter(({ clientType, connectType }) =>
    /^wire(d)?$/.test(`${clientType ?? connectType}`),
  ).length;

  return (
    <Screen refreshing={devices.isRefetching} onRefresh={() => void readAnew(network)}>
      <Reading
        read={{ ...devices, data: known }}
        loading={<Skeleton kind="block" />}
        failure={t('domain.getTopoFailed')}
      >
        {() => <NetTopologyInfo network={network} fromNimbo={fromNimbo} />}
      </Reading>
      {fromNimbo ? <Unsettled network={network} /> : null}
      <View style={styles.figures}>
        <Figure
          label={t('NetInfoDetail.clientsNow')}
          value={found?.length ?? UNREAD}
          note={
            found
              ? t('NetInfoDetail.wirelessAndWired', { wireless: found.length - (wired ?? 0), wired })
              : t(clients.isFetching ? 'Common.loading' : 'netInfo.clientsNotRead')
          }
          onPress={() => navigate('NetStaInfo', { network, fromNimbo })}
        />
        <Figure
          label={t('NetInfoDetail.devicesNow')}
          value={counts ? `${counts.onlineCount}/${counts.totalCount}` : UNREAD}
          note={
            counts &&
            t(counts.offlineCount ? 'NetInfoDetail.someOffline' : 'NetInfoDetail.allOnline', {
              count: counts.offlineCount,
            })
          }
          tone={counts?.offlineCount ? (counts.onlineCount ? 'warning' : 'danger') : undefined}
          onPress={() => openDevices({ network, fromNimbo })}
        />
      </View>
      {known || !devices.isFetching ? (
        <ToolboxMenu
          network={network}
          fromNimbo={fromNimbo}
          reState={{ topoType: network.topoType, topoInfo: buildTopoOldDataFromLayers(network, fromNimbo) }}
        />
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', gap: space.m },
});
