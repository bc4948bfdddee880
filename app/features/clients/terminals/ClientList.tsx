import { type ReactNode, useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { LongRows } from '#/components/screen/LongRows';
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
  /** A `LateNotice`, also shown when there are no clients. */
  notice?: ReactNode;
  /** Above the clients, in their card. */
  head?: ReactNode;
  /** Draws a client; `badge` marks the phone in the user's hand. */
  children: (client: Client, badge: ReactNode) => ReactNode;
};

/** Shows a page that lists clients, with a search field if there are many. `children` draws a client. */
export function ClientList<Client extends StaInfo>({
  network,
  query,
  clients,
  fromNimbo,
  failure,
  notice: pageNotice,
  head,
  children,
}: Props<Client>) {
  const t = I18n.t;
  const isOwnPhone = useIsOwn(network, query.data);
  const [searchText, setSearchText] = useState('');
  const shownClients = useMemo(
    () => searchClients(clients, fromNimbo, searchText) as Client[],
    [clients, fromNimbo, searchText],
  );
  const refreshProps = { refreshing: query.isRefetching, onRefresh: () => void query.refetch() };
  const notice =
    pageNotice || query.data?.isPartial ? (
      <>
        {query.data?.isPartial ? <LateNotice text={t('netInfo.withoutCables')} /> : null}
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
      {query.error ? <LateNotice text={t('components.notRenewed')} /> : null}
      {notice}
      <LongRows
        {...refreshProps}
        // A new search starts at the top.
        key={searchText}
        data={shownClients}
        head={head}
        keyExtractor={({ mac }) => mac}
        maintainVisibleContentPosition={{ disabled: true }}
        ListEmptyComponent={<Empty icon="fangdajing" title={t('netInfo.noClientFound')} />}
        renderRow={(client) =>
          children(
            client,
            isOwnPhone(client) ? <StatusBadge text={t('netInfo.local')} style={styles.own} /> : undefined,
          )
        }
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingBottom: space.m },
  own: { borderWidth: 1, borderColor: Colors.text4, backgroundColor: 'transparent' },
});
