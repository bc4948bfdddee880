import { Children, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { StatCard } from '#/components/screen/StatCard';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useClients } from '#/features/clients';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { otherMasters } from '#/model/devices/leader';
import { type DetailWidgetProps, UNREAD } from '../widgets/DetailWidgetProps';
import { openDevices } from '../widgets/NetTopologyInfo';
import { useNetworkState } from './networkState';

const isWired = ({ clientType, connectType }: StaInfo) => /^wire(d)?$/.test(`${clientType ?? connectType}`);

const CLIENTS_INTERVAL_MS = 60000;

function Clients({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  // On site a read may ask for the password, so don't repeat it.
  const { data, error, isFetching } = useClients(network, fromNimbo, '', fromNimbo ? CLIENTS_INTERVAL_MS : undefined);
  // An old number would look current.
  const foundClients = error ? undefined : data?.staList;
  const wired = foundClients?.filter(isWired).length ?? 0;
  // Only the gateway knows the wired clients.
  const areAllKnown = !data?.isPartial || wired > 0;
  const note = foundClients
    ? t('NetInfoDetail.wirelessAndWired', {
        wireless: foundClients.length - wired,
        wired: areAllKnown ? wired : UNREAD,
      })
    : t(isFetching ? 'Common.loading' : 'netInfo.clientsNotRead');
  return (
    <StatCard
      label={t('devDetail.clientsNow')}
      value={foundClients?.length ?? UNREAD}
      note={note}
      onPress={() => openClients({ network, fromNimbo })}
    />
  );
}

const openClients = (given: DetailWidgetProps) => navigate('NetStaInfo', given);

export function ClientsNow(given: DetailWidgetProps) {
  const { network, fromNimbo } = given;
  const { counts, query } = useNetworkState(network, fromNimbo);
  // On site, how clients are read depends on the main device: wait until it is known.
  if (fromNimbo || counts || !query.isFetching) return <Clients {...given} />;
  const t = I18n.t;
  const label = t('devDetail.clientsNow');
  return <StatCard label={label} value={UNREAD} note={t('Common.loading')} onPress={() => openClients(given)} />;
}

export function DevicesNow({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  const { counts, known, query } = useNetworkState(network, fromNimbo);
  const shown = ({ onlineCount, totalCount }: NonNullable<typeof known>) => `${onlineCount}/${totalCount}`;
  const { offlineCount = 0, onlineCount = 0 } = counts ?? {};
  const isAnyThere = !counts || counts.totalCount > 0;
  // On site, the phone sees only the devices behind the main device that answers.
  const isPart = !fromNimbo && otherMasters(network).length > 0;
  const allOnline = isPart ? 'NetInfoDetail.allHereOnline' : 'NetInfoDetail.allOnline';
  const state = t(offlineCount ? 'NetInfoDetail.someOffline' : isAnyThere ? allOnline : 'NetInfoDetail.noDevice', {
    count: offlineCount,
  });
  const earlier = known && !query.isFetching ? t('NetInfoDetail.lastKnown', { value: shown(known) }) : undefined;
  return (
    <StatCard
      label={t('NetInfoDetail.devicesNow')}
      value={counts ? shown(counts) : UNREAD}
      note={counts ? state : (earlier ?? t(query.isFetching ? 'Common.loading' : 'domain.getTopoFailed'))}
      tone={offlineCount ? (onlineCount ? 'warning' : 'danger') : undefined}
      onPress={() => openDevices({ network, fromNimbo })}
    />
  );
}

/** Shows its children two side by side. */
export const Figures = ({ children }: { children: ReactNode }) => (
  <View style={styles.figures}>
    {Children.toArray(children).map((figure) => (
      <View key={(figure as ReactElement).key} style={styles.place}>
        {figure}
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  place: { flexGrow: 1, flexBasis: '40%' },
});
