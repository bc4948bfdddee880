import { useInfiniteQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Reply } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

type List<Item> = { list: Item[]; totalCount: number };

type Props<Item> = {
  network: NetworkRecord;
  /** Of the read. */
  name: (string | number)[];
  readPage: (page: number) => Promise<Reply<List<Item>>>;
  empty: string;
  children: (item: Item) => ReactNode;
};

/** What stands above and below the list on the page that holds it. */
const AROUND = 300;
const LOWEST = 320;

/** A list that the cloud gives page by page; each comes when the end of the one before is in sight. */
export function PagedRows<Item extends { mac: string }>({ network, name, readPage, empty, children }: Props<Item>) {
  const t = I18n.t;
  const window = useWindowDimensions();
  const read = useInfiniteQuery({
    queryKey: name,
    initialPageParam: 1,
    queryFn: async ({ pageParam }) => {
      const { code, msg, list = [], totalCount = 0 } = await withTenant(network, () => readPage(pageParam));
      if (code !== 0) throw new Error(msg);
      return { list, totalCount };
    },
    getNextPageParam: ({ list, totalCount }, pages) => {
      const loaded = pages.reduce((sum, page) => sum + page.list.length, 0);
      return list.length && loaded < totalCount ? pages.length + 1 : undefined;
    },
  });
  const { isFetchNextPageError, isFetchingNextPage, hasNextPage, fetchNextPage } = read;
  const items = read.data?.pages.flatMap(({ list }) => list);
  const readMore = () => void (hasNextPage && fetchNextPage({ cancelRefetch: false }));
  return (
    <Reading
      // A page that is missing is told of where it would stand.
      read={{ ...read, data: items, error: isFetchNextPageError ? null : read.error }}
      isEmpty={({ length }) => !length}
      empty={<Empty title={empty} />}
    >
      {(rows) => (
        <View style={[styles.list, { height: Math.max(window.height - AROUND, LOWEST) }]}>
          <LongRows
            data={rows}
            nestedScrollEnabled
            // A client that moves while the pages come can be on two of them.
            keyExtractor={({ mac }, at) => `${mac} ${at}`}
            refreshing={read.isRefetching && !isFetchingNextPage}
            onRefresh={() => void read.refetch()}
            // What has failed waits for the user: the list would ask without end.
            onEndReached={isFetchNextPageError ? undefined : readMore}
            onEndReachedThreshold={0.1}
            renderRow={children}
            ListFooterComponent={
              <View style={styles.end}>
                {isFetchingNextPage ? <ActivityIndicator /> : null}
                {isFetchNextPageError ? (
                  <Notice text={t('devDetailIntl.restNotRead')} action={t('components.tryAgain')} onAction={readMore} />
                ) : null}
              </View>
            }
          />
        </View>
      )}
    </Reading>
  );
}

const styles = StyleSheet.create({
  // Its rows have the page's margins themselves.
  list: { margin: -space.l, marginTop: -space.m },
  end: { marginTop: space.m },
});
