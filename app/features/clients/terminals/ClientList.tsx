import { type ReactNode, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { MIN_CLIENTS_TO_SEARCH, searchClients } from '#/model/clients/searchClients';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { useIsOwn } from './reads';

type ClientsQuery = {
  data: { isPartial?: boolean } | undefined;
  error: unknown;
  isFetching: boolean;
  isRefetching: boolean;
  refetch: () => unknown;
};

type Props<Client> = NetworkTarget & {
  query: ClientsQuery;
  clients: Client[];
  failure: string;
  /** Above the clients, also when there are none. */
  notice?: ReactNode;
  /** Draws a client; `badge` marks the phone in the user's hand. */
  children: (client: Client, badge: ReactNode) => ReactNode;
};

/** A page of clients, with a search if there are many. */
export function ClientList<Client extends StaInfo>({
  network,
  query,
  clients,
  fromNimbo,
  failure,
  notice: pageNotice,
  children,
}: Props<Client>) {
  const t = I18n.t;
  const isOwn = useIsOwn(network, query.data);
  const [searchText, setSearchText] = useState('');
  const shownClients = useMemo(
    () => searchClients(clients, fromNimbo, searchText) as Client[],
    [clients, fromNimbo, searchText],
  );
  const refreshProps = { refreshing: query.isRefetching, onRefresh: () => void query.refetch() };
  const notice =
    pageNotice || query.data?.isPartial ? (
      <>
        {query.data?.isPartial ? <Notice text={t('netInfo.withoutCables')} /> : null}
        {pageNotice}
      </>
    ) : null;
  if (!clients.length) {
    return (
      <Screen {...refreshProps}>
        {notice}
        <Reading query={query} failure={failure}>
          {() => <Empty icon="account-multiple" title={t('netInfo.noClients')} text={t('netInfo.noClientsText')} />}
        </Reading>
      </Screen>
    );
  }
  const search =
    clients.length > MIN_CLIENTS_TO_SEARCH || searchText ? (
      <SearchField
        value={searchText}
        onChangeText={setSearchText}
        placeholder={t('netInfo.searchClients', { count: clients.length })}
        style={styles.search}
      />
    ) : undefined;
  return (
    <Screen scroll={false} top={search}>
      <LongRows
        {...refreshProps}
        // A new search starts at the top.
        key={searchText}
        data={shownClients}
        keyExtractor={({ mac }) => mac}
        maintainVisibleContentPosition={{ disabled: true }}
        ListHeaderComponent={
          query.error || notice ? (
            <View style={styles.notices}>
              {query.error ? <Notice text={t('components.notRenewed')} /> : null}
              {notice}
            </View>
          ) : null
        }
        ListEmptyComponent={<Empty icon="fangdajing" title={t('netInfo.noClientFound')} />}
        renderRow={(client) =>
          children(client, isOwn(client) ? <StatusBadge text={t('netInfo.local')} style={styles.own} /> : undefined)
        }
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingBottom: space.m },
  notices: { gap: space.m, paddingBottom: space.m },
  own: { borderWidth: 1, borderColor: Colors.text4, backgroundColor: 'transparent' },
});
