import { Fragment, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { radius, space } from '../theme';
import { LongList } from './LongList';
import { Row, type RowProps } from './Row';
import { Rows } from './Rows';

type Id = string | number;

/** Makes a row markable: `<Row title={name} {...mark} />`. */
type Mark = Required<Pick<RowProps, 'several' | 'chosen' | 'onPress' | 'disabled'>>;

type Props<T> = {
  items: readonly T[];
  idOf: (item: T) => Id;
  marked: readonly Id[];
  onChange: (marked: Id[]) => void;
  /** Draws the row of an item. */
  children: (item: T, mark: Mark) => ReactNode;
  /** False for what can't be marked now; what is marked already can always be unmarked. */
  mayMark?: (item: T) => boolean;
  /** Called when such a row is pressed, to say why not. */
  onRefuse?: (item: T) => void;
  /**
   * For hundreds of rows: the page's other content, which scrolls with them. Needs a `Screen` with `scroll={false}`.
   */
  above?: ReactNode;
};

/**
 * Rows of which the user marks any number, with a row above that marks or unmarks all. `mayMark` says whether an
 * unmarked row can be marked; if not, a press on it calls `onRefuse`. With `above`, the list fills the page and scrolls
 * below that.
 */
export function MultiSelectList<T>({
  items,
  idOf,
  marked: markedIds,
  onChange,
  children,
  mayMark,
  onRefuse,
  above,
}: Props<T>) {
  const ids = new Set(markedIds);
  const isMarked = (item: T) => ids.has(idOf(item));
  const canToggle = (item: T) => isMarked(item) || (mayMark?.(item) ?? true);
  const markOf = (item: T): Mark => {
    const id = idOf(item);
    const toggle = () => onChange(ids.has(id) ? markedIds.filter((otherId) => otherId !== id) : [...markedIds, id]);
    const mayToggle = canToggle(item);
    return {
      several: true,
      chosen: ids.has(id),
      disabled: !mayToggle && !onRefuse,
      onPress: mayToggle ? toggle : () => onRefuse?.(item),
    };
  };

  const count = items.filter(isMarked).length;
  const toggleableIds = items.filter(canToggle).map(idOf);
  const areAllMarked = count > 0 && count === toggleableIds.length;
  const listedIds = new Set(items.map(idOf));
  const markedIdsElsewhere = markedIds.filter((id) => !listedIds.has(id));
  const rowForAll = items.length > 1 && (
    <Row
      title={I18n.t('components.all')}
      value={I18n.t('components.markedOf', { count, all: items.length })}
      several
      chosen={areAllMarked}
      disabled={!toggleableIds.length}
      onPress={() => onChange(areAllMarked ? markedIdsElsewhere : [...markedIdsElsewhere, ...toggleableIds])}
    />
  );
  if (above === undefined) {
    return (
      <Rows>
        {rowForAll}
        {items.map((item) => (
          <Fragment key={idOf(item)}>{children(item, markOf(item))}</Fragment>
        ))}
      </Rows>
    );
  }
  return (
    <LongList
      data={items}
      extraData={markedIds}
      keyExtractor={(item) => `${idOf(item)}`}
      contentContainerStyle={styles.page}
      ListHeaderComponent={
        <View style={styles.above}>
          {above}
          {items.length ? (
            <View style={[styles.part, styles.first]}>
              <View style={styles.lift}>{rowForAll}</View>
            </View>
          ) : null}
        </View>
      }
      renderItem={({ item, index }) => (
        <View style={[styles.part, index === items.length - 1 && styles.last]}>{children(item, markOf(item))}</View>
      )}
    />
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  above: { gap: space.m },
  // One card, drawn in pieces.
  part: { backgroundColor: Colors.bg3, overflow: 'hidden' },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card, minHeight: radius.card },
  // Cuts off the first row's hairline.
  lift: { marginTop: -StyleSheet.hairlineWidth },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
});
