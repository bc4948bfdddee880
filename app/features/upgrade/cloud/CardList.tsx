import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { LongList } from '#/components/screen/LongList';
import { Reading } from '#/components/screen/Reading';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { radius, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type CardOf<T> = { key: string; title?: string; rows: T[] };

type Props<T> = {
  /** The read of the rows. The page says if they can't be refreshed. */
  query?: ComponentProps<typeof Reading>['query'];
  /** Shown above the cards, and scrolls along. */
  above: ReactNode;
  cards: CardOf<T>[];
  keyOf: (row: T) => string;
  /** Draws a `Row`. */
  children: (row: T) => ReactElement;
};

/**
 * Lists rows in cards, each card with its title. It is made for hundreds of rows, scrolls by itself, and fills a
 * `Screen` with `scroll={false}`.
 */
export function CardList<T>({ query, above, cards, keyOf, children }: Props<T>) {
  const entries = cards.flatMap(({ key, title, rows }) =>
    rows.map((row, index) => ({
      key: `${key} ${keyOf(row)}`,
      title,
      row,
      isFirst: !index,
      isLast: index === rows.length - 1,
    })),
  );
  return (
    <LongList
      data={entries}
      keyExtractor={({ key }) => key}
      contentContainerStyle={styles.page}
      ListHeaderComponent={
        <View style={styles.above}>{query ? <Reading query={query}>{() => above}</Reading> : above}</View>
      }
      renderItem={({ item: { title, row, isFirst, isLast } }) => (
        <View style={isLast && styles.end}>
          <View style={[styles.part, isFirst && styles.first, isLast ? styles.last : styles.goesOn]}>
            {isFirst && title ? <RowsTitle text={title} /> : null}
            {/* The first row draws no line above itself. */}
            <View style={styles.clip}>
              <View style={isFirst && styles.lift}>{children(row)}</View>
            </View>
          </View>
        </View>
      )}
    />
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  above: { gap: space.m, paddingBottom: space.m },
  part: { backgroundColor: Colors.bg3, overflow: 'hidden' },
  clip: { overflow: 'hidden' },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card },
  // Rows lie at fractions of a pixel: without this the ground shows between them.
  goesOn: { boxShadow: `0 1px 0 ${Colors.bg3}` },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
  lift: { marginTop: -StyleSheet.hairlineWidth },
  end: { paddingBottom: space.m },
});
