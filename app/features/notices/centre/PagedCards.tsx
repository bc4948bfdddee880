import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { LongList } from '#/components/screen/LongList';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { space } from '#/components/theme';
import type { usePages } from '#/core/usePages';

type Props<Row> = {
  pages: ReturnType<typeof usePages<Row>>;
  keyOf: (row: Row) => string | number;
  /** What could not be read. */
  failure: string;
  empty: ReactNode;
  renderCard: (row: Row) => ReactNode;
};

/** Lists cards, and reads more of them when the user reaches the end. Without any, shows `empty`. */
export const PagedCards = <Row,>({ pages, keyOf, failure, empty, renderCard }: Props<Row>) => {
  const { data, error, isRefetching, isFetchNextPageError, refetch, readOn } = pages;
  const renew = () => void refetch();
  if (!data?.length) {
    return (
      <Screen refreshing={isRefetching} onRefresh={renew}>
        <Reading query={pages} failure={failure} loading={<Skeleton kind="block" />}>
          {() => empty}
        </Reading>
      </Screen>
    );
  }
  return (
    <Screen scroll={false}>
      <LongList
        data={data}
        keyExtractor={(row) => `${keyOf(row)}`}
        contentContainerStyle={styles.page}
        refreshing={isRefetching}
        onRefresh={renew}
        onEndReachedThreshold={0.8}
        onEndReached={readOn}
        ListHeaderComponent={
          error && !isFetchNextPageError ? (
            <View style={styles.card}>
              <StaleNotice error={error} onRetry={renew} />
            </View>
          ) : null
        }
        ListFooterComponent={<PagesEnd pages={pages} />}
        renderItem={({ item }) => (
          // With a key, a running action isn't shown at the card that takes its place.
          <View key={keyOf(item)} style={styles.card}>
            {renderCard(item)}
          </View>
        )}
      />
    </Screen>
  );
};

const styles = StyleSheet.create({
  page: { padding: space.l, paddingBottom: 30 },
  card: { paddingBottom: space.m },
});
