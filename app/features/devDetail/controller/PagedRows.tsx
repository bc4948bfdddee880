import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { Reading } from '#/components/screen/Reading';
import { space } from '#/components/theme';
import { usePages } from '#/core/usePages';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Reply } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

type List<Item> = { list: Item[]; totalCount: number };

type Props<Item> = {
  network: NetworkRecord;
  /** The key of the read. */
  name: (string | number)[];
  readPage: (page: number) => Promise<Reply<List<Item>>>;
  /** Shown if there are no entries. */
  empty: string;
  /** Draws an entry. */
  children: (item: Item) => ReactNode;
};

const PAGE_SIZE = 300;

/** The height of what the page shows above and below the list. */
const REST_HEIGHT = 300;
const MIN_HEIGHT = 320;

/**
 * A list that the cloud returns in pages. The next page is read when the user comes near the end. `name`: the key of
 * the read.
 */
export function PagedRows<Item extends { mac: string }>({ network, name, readPage, empty, children }: Props<Item>) {
  const window = useWindowDimensions();
  const pages = usePages<Item>(name, {
    firstPage: 1,
    size: PAGE_SIZE,
    read: async (page) => {
      // A controller without entries may leave out the list.
      const { code, msg, list, totalCount } = await withTenant(network, () => readPage(page));
      return { success: code === 0, msg, data: list, totalCount };
    },
    idOf: ({ mac }) => mac,
  });
  return (
    <Reading
      // If a further page can't be read, `PagesEnd` says so.
      query={{ ...pages, error: pages.isFetchNextPageError ? null : pages.error }}
      isEmpty={({ length }) => !length}
      empty={<Empty title={empty} />}
    >
      {(rows) => (
        <View style={[styles.list, { height: Math.max(window.height - REST_HEIGHT, MIN_HEIGHT) }]}>
          <LongRows
            data={rows}
            nestedScrollEnabled
            keyExtractor={({ mac }, index) => mac || `${index}`}
            refreshing={pages.isRefetching && !pages.isFetchingNextPage}
            onRefresh={() => void pages.refetch()}
            onEndReached={pages.readOn}
            onEndReachedThreshold={0.1}
            renderRow={children}
            ListFooterComponent={<PagesEnd pages={pages} />}
          />
        </View>
      )}
    </Reading>
  );
}

const styles = StyleSheet.create({
  // The rows have the page's margins themselves.
  list: { margin: -space.l, marginTop: -space.m },
});
