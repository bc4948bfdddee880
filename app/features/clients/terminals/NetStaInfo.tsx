import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ClientRow } from './ClientRow';
import type { StaInfo } from './getStaInfoList';
import { useClients, useFilters, useIsOwn } from './reads';
import { MANY, searchClients } from './searchClients';
import { getWeakSignalValue } from './staFacts';
import { filterFor } from './staFilter';

const isWeak = ({ rssi }: StaInfo) => Number.parseInt(`${rssi}`, 10) < getWeakSignalValue();

/** Who is on the network. */
export default function NetStaInfo({ route }: ScreenProps<'NetStaInfo'>) {
  const t = I18n.t;
  const { network, fromNimbo, staType, info } = route.params;
  useHeader({ title: t('netInfo.userList'), subtitle: info?.aliasName || network.networkName });
  const isOwn = useIsOwn();
  const [typed, setTyped] = useState('');
  const read = useClients(network, fromNimbo, info?.serialNumber);
  const all = read.data?.staList;
  const clients = useMemo(
    () => (!fromNimbo && staType === 'weakSignal' ? all?.filter(isWeak) : all) ?? [],
    [all, fromNimbo, staType],
  );
  const shown = useMemo(() => searchClients(clients, fromNimbo, typed), [clients, fromNimbo, typed]);

  const open = (item: StaInfo) =>
    navigate('StaDetailInfo', { item, network, fromNimbo, title: transformStaInfo(item, fromNimbo).aliasNameShow });

  // Whoever is kept off is not among the clients: here is the way to let him in again.
  const filters = useFilters(network, fromNimbo);
  const filter = filters.data && filterFor(filters.data);
  const blocked =
    filter?.type === 'deny' && filter.macList.length ? (
      <Notice
        tone="primary"
        text={t('netInfo.blockedCount', { count: filter.macList.length })}
        action={t('netInfo.showBlocked')}
        onAction={() => navigate('StaBlackWhiteList', { network, fromNimbo })}
      />
    ) : null;

  if (!clients.length) {
    return (
      <Screen refreshing={read.isRefetching} onRefresh={() => void read.refetch()}>
        {blocked}
        <Reading read={read} failure={t('netInfo.clientsNotRead')}>
          {() => <Empty icon="account-multiple" title={t('netInfo.noClients')} text={t('netInfo.noClientsText')} />}
        </Reading>
      </Screen>
    );
  }
  return (
    <Screen
      scroll={false}
      top={
        clients.length > MANY ? (
          <SearchField
            value={typed}
            onChangeText={setTyped}
            placeholder={t('netInfo.searchClients', { count: clients.length })}
            style={styles.search}
          />
        ) : undefined
      }
    >
      <LongRows
        // Another search begins at its top.
        key={typed}
        data={shown}
        keyExtractor={({ mac }) => mac}
        maintainVisibleContentPosition={{ disabled: true }}
        refreshing={read.isRefetching}
        onRefresh={() => void read.refetch()}
        ListHeaderComponent={
          read.error || blocked ? (
            <View style={styles.notices}>
              {read.error ? <Notice text={t('components.notRenewed')} /> : null}
              {blocked}
            </View>
          ) : null
        }
        ListEmptyComponent={<Empty icon="fangdajing" title={t('netInfo.noClientFound')} />}
        renderRow={(client) => (
          <ClientRow
            client={client}
            fromNimbo={fromNimbo}
            badge={isOwn(client.mac) ? <StatusBadge text={t('netInfo.local')} style={styles.own} /> : undefined}
            onPress={() => open(client)}
          />
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingBottom: space.m },
  notices: { gap: space.m, paddingBottom: space.m },
  own: { borderWidth: 1, borderColor: Colors.text4, backgroundColor: 'transparent' },
});
