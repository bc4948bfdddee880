import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import type { ReactNode, Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { radius, space } from '../theme';
import { LongList } from './LongList';

type Props<T> = Omit<FlashListProps<T>, 'data' | 'renderItem' | 'contentContainerStyle'> & {
  ref?: Ref<FlashListRef<T>>;
  data: T[];
  renderRow: (item: T) => ReactNode;
  /** Within the card, above the rows: the names of their columns. */
  head?: ReactNode;
};

/** A card of many rows that fills the page. Only the visible rows are drawn. */
export const LongRows = <T,>({ data, renderRow, head, ...list }: Props<T>) => (
  <LongList
    {...list}
    data={data}
    contentContainerStyle={styles.page}
    renderItem={({ item, index }) => (
      <View style={[styles.part, !index && styles.first, index === data.length - 1 && styles.last]}>
        {index ? null : head}
        <View style={styles.clip}>
          <View style={!index && styles.lift}>{renderRow(item)}</View>
        </View>
      </View>
    )}
  />
);

const styles = StyleSheet.create({
  page: { padding: space.l },
  part: { backgroundColor: Colors.bg3, overflow: 'hidden' },
  clip: { overflow: 'hidden' },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card },
  // The first row's own hairline is cut off.
  lift: { marginTop: -StyleSheet.hairlineWidth },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
});
