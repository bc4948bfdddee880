import { Children, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { StatCard } from '#/components/screen/StatCard';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useClients } from '#/features/clients';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { otherMasters } from '#/model/devices/leader';
import { explainOffline } from '#/model/devices/sentAway';
import type { Counts } from '#/model/topology/TopoLayer';
import { type DetailWidgetProps, UNREAD } from '../widgets/DetailWidgetProps';
import { openDevices } from '../widgets/NetTopologyInfo';
import { useNetworkState } from './networkState';

const isWired = ({ clientType, connectType }: StaInfo) => /^wire(d)?$/.test(`${clientType ?? connectType}`);

const CLIENTS_INTERVAL_MS = 60000;

/** Shows how many clients the network has now, wireless and wired. A press lists them. */
function ClientCount({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  // On site a read may ask for the password, so don't repeat it.
  const { data, error, isFetching } = useClients(network, fromNimbo, '', fromNimbo ? CLIENTS_INTERVAL_MS : undefined);
  // An old number would look current.
  const clients = error ? undefined : data?.staList;
  const wired = clients?.filter(isWired).length ?? 0;
  // Only the gateway knows the wired clients. Without its answer, the list is partial.
  const isWiredKnown = !data?.isPartial || wired > 0;
  const note = clients
    ? t('NetInfoDetail.wirelessAndWired', {
        wireless: clients.length - wired,
        wired: isWiredKnown ? wired : UNREAD,
      })
    : t(isFetching ? 'Common.loading' : 'netInfo.clientsNotRead');
  return (
    <StatCard
      label={t('devDetail.clientsNow')}
      value={clients?.length ?? UNREAD}
      note={note}
      hasLongNote
      onPress={() => openClients({ network, fromNimbo })}
    />
  );
}

const openClients = (target: DetailWidgetProps) => navigate('NetStaInfo', target);

/** How many clients the network has now. */
export function ClientsNow(target: DetailWidgetProps) {
  const { network, fromNimbo } = target;
  const { counts, query } = useNetworkState(network, fromNimbo);
  // On site, how clients are read depends on the main device: wait until it is known.
  if (fromNimbo || counts || !query.isFetching) return <ClientCount {...target} />;
  const t = I18n.t;
  const label = t('devDetail.clientsNow');
  return (
    <StatCard label={label} value={UNREAD} note={t('Common.loading')} hasLongNote onPress={() => openClients(target)} />
  );
}

const ratioText = ({ onlineCount, totalCount }: Counts) => `${onlineCount}/${totalCount}`;

/** Says how many devices are offline, or what they are doing meanwhile. */
const deviceNote = ({ network, fromNimbo }: DetailWidgetProps, counts: Counts) => {
  const { missingCount, task } = explainOffline(network, counts);
  if (missingCount) return I18n.t('NetInfoDetail.someOffline', { count: missingCount });
  if (task) return I18n.t(`projectV2.${task}`);
  if (!counts.totalCount) return I18n.t('NetInfoDetail.noDevice');
  // On site, the phone sees only the devices behind the main device that answers.
  const isPart = !fromNimbo && otherMasters(network).length > 0;
  return I18n.t(isPart ? 'NetInfoDetail.allHereOnline' : 'NetInfoDetail.allOnline');
};

/**
 * Shows how many devices are online. If that isn't known now, a note gives the last known number. A press lists the
 * devices.
 */
export function DevicesNow(target: DetailWidgetProps) {
  const t = I18n.t;
  const { counts, storedCounts, query } = useNetworkState(target.network, target.fromNimbo);
  const noteWithoutCounts = () => {
    if (query.isFetching) return t('Common.loading');
    return storedCounts ? t('NetInfoDetail.lastKnown', { value: ratioText(storedCounts) }) : t('domain.getTopoFailed');
  };
  const offlineTone = counts?.onlineCount ? 'warning' : 'danger';
  return (
    <StatCard
      label={t('NetInfoDetail.devicesNow')}
      value={counts ? ratioText(counts) : UNREAD}
      note={counts ? deviceNote(target, counts) : noteWithoutCounts()}
      hasLongNote
      tone={counts && explainOffline(target.network, counts).missingCount ? offlineTone : undefined}
      onPress={() => openDevices(target)}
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
