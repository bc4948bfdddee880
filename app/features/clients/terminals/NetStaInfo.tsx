import { StyleSheet, Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { useHeader } from '#/components/header/useHeader';
import { LateNotice } from '#/components/screen/LateNotice';
import { space, type } from '#/components/theme';
import { clientName } from '#/core/helpers/staInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { getWeakSignalValue } from '#/model/clients/staFacts';
import { filterFor } from '#/model/clients/staFilter';
import { ClientList } from './ClientList';
import { ClientRow } from './ClientRow';
import { useClients, useFilters } from './reads';

const isWeak = ({ rssi }: StaInfo) => Number.parseInt(`${rssi}`, 10) < getWeakSignalValue();

/**
 * Lists the clients on the network, or on the device `info`; on site, with `staType` "weakSignal", only those with a
 * weak signal. A press opens a client. A notice leads to the blocked clients.
 */
export default function NetStaInfo({ route }: ScreenProps<'NetStaInfo'>) {
  const t = I18n.t;
  const { network, fromNimbo, staType, info } = route.params;
  useHeader({ title: t('netInfo.userList'), subtitle: info?.aliasName || network.networkName });
  const query = useClients(network, fromNimbo, info?.serialNumber);
  const staList = query.data?.staList ?? [];
  const clients = !fromNimbo && staType === 'weakSignal' ? staList.filter(isWeak) : staList;

  const open = (item: StaInfo) =>
    navigate('StaDetailInfo', { item, network, fromNimbo, title: clientName(item, fromNimbo) });

  // Blocked clients are not in the list. This leads to where they can be let in again.
  const filters = useFilters(network, fromNimbo);
  const filter = filters.data && filterFor(filters.data);
  const blockedNotice =
    filter?.type === 'deny' && filter.macList.length ? (
      <LateNotice
        tone="primary"
        text={t('netInfo.blockedCount', { count: filter.macList.length })}
        action={t('netInfo.showBlocked')}
        onAction={() => navigate('StaBlackWhiteList', { network, fromNimbo })}
      />
    ) : null;

  // Notices about the same network have its own time.
  const clock = clockNote('phone', network.timezone);
  return (
    <ClientList
      network={network}
      query={query}
      clients={clients}
      fromNimbo={fromNimbo}
      failure={t('netInfo.clientsNotRead')}
      notice={blockedNotice}
      head={clock ? <Text style={[type.note, styles.clock]}>{clock}</Text> : null}
    >
      {(client, badge) => (
        <ClientRow client={client} fromNimbo={fromNimbo} badge={badge} onPress={() => open(client)} />
      )}
    </ClientList>
  );
}

const styles = StyleSheet.create({ clock: { paddingHorizontal: space.l, paddingTop: space.m } });
