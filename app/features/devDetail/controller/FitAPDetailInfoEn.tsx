/*
 * Shows an access point from what its controller knows of it. One read brings both the point and
 * its clients; until it is done, the record from the route fills the head. The head, its notice
 * and the timeline are the header of the client list, so that everything scrolls together.
 */
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { Screen } from '#/components/screen/Screen';
import { space } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { ConnectivityTimeline } from '../cloud';
import { DeviceHead } from '../common/DeviceHead';
import { deviceKey } from '../common/useDevice';
import { readPoint, recordOf } from './fitPoint';
import { StaRow } from './StaRow';

/**
 * The page of an access point that a controller manages: its state, when it was online, and its clients. It can only be
 * changed at the controller.
 */
export default function FitAPDetailInfoEn({ route }: ScreenProps<'FitAPDetailInfoEn'>) {
  const t = I18n.t;
  const { network, item, controller } = route.params;
  // `fromNimbo` makes `deviceKey` choose the cloud's branch of the keys, where the other reads of
  // this device through the cloud are, too.
  const page = { ...route.params, fromNimbo: true };
  const key = deviceKey(page);
  // The point is looked up by its MAC address together with the controller's serial number, not by
  // a serial number of its own, which an entry may lack.
  const query = useRead([...key, 'atController'], () => readPoint(network, item.mac ?? '', controller));
  const clients = query.data?.clients ?? [];
  // The route's `item` has already been through `recordOf` in the list, so that function has to
  // accept its own result as well as a raw point.
  const point = recordOf(query.data?.point ?? item);
  useHeader({
    title: transformDeviceInfo(point, true).devname,
    subtitle: network.networkName,
    right: {
      label: t('components.refresh'),
      icon: 'shuaxin',
      // Renews all reads under the device's key, whereas pulling the list down repeats only the
      // read of the point and its clients.
      onPress: () => void queryClient.invalidateQueries({ queryKey: key }),
    },
  });
  // The list scrolls by itself, so the screen must not. `Reading` stands in for an empty list and
  // is given the error only if there are no data at all. If a point with 0 clients was read and a
  // refresh then fails, it still says that there are no clients, and the notice in the head
  // reports the failure.
  return (
    <Screen scroll={false}>
      {/* After a failed refresh, the old data stay with a notice. */}
      <LongRows
        data={clients}
        keyExtractor={({ mac }) => mac}
        refreshing={query.isRefetching}
        onRefresh={() => void query.refetch()}
        ListHeaderComponent={
          <View style={styles.head}>
            {query.error ? <LateNotice text={t('components.notRenewed')} /> : null}
            <DeviceHead device={point} fromNimbo note={t('devDetailIntl.managedPoint')} />
            <ConnectivityTimeline page={page} state={point.onlineStatus} />
          </View>
        }
        ListEmptyComponent={
          <Reading query={{ ...query, error: query.data ? null : query.error }} failure={t('netInfo.clientsNotRead')}>
            {() => <Empty icon="account-multiple" title={t('netInfo.noClients')} />}
          </Reading>
        }
        head={<RowsTitle text={`${t('devDetailIntl.sta')} (${clients.length})`} />}
        renderRow={(client) => <StaRow client={client} isOnPointPage />}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.m, marginBottom: space.m },
});
