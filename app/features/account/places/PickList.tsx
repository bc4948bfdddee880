/*
 * Shows items as cards in a list under a search field. The typed text decides the sections: a
 * search gives one untitled section of matches, and otherwise the chosen and near items stand
 * above the rest. Titles, the rounding of corners and the message for no results all follow from
 * these sections. A tap, or Enter when a single match is left, hands the whole item to `onChoose`;
 * the list doesn't store the choice itself.
 */
import { useMemo, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { radius, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { findMatches, type Pick } from './pick';

type Props<P> = {
  items: P[];
  /** Keys of the likeliest items. */
  near: string[];
  /** Explains above the list what choosing does. */
  tip?: string;
  /**
   * Key of the chosen item. Leave it undefined where nothing counts as chosen: the rows are then
   * no radio buttons. A key that no item has still makes a radio group, with no row marked.
   */
  chosen?: string;
  onChoose: (item: P) => void;
};

/** A list of items with a search field. Without a search, the chosen item and the likeliest ones come first. */
export function PickList<P extends Pick>({ items, near, tip, chosen, onChoose }: Props<P>) {
  const t = I18n.t;
  const [searchText, setSearchText] = useState('');
  // Pass `items` and `near` with a stable identity, or the sections are built again on each
  // render.
  const sections = useMemo(() => {
    if (searchText.trim()) return [{ title: '', data: findMatches(items, searchText) }];
    // The set keeps the first place of a key, so a chosen item that is also near shows once, at
    // the top. With `b` chosen and `a`, `b` near, the order is `b`, `a`.
    const keys = new Set([chosen, ...near]);
    // Keys without an item drop out, since `flatMap` flattens the empty array to nothing.
    const nearItems = [...keys].flatMap((key) => items.find((item) => item.key === key) ?? []);
    if (!nearItems.length) return [{ title: '', data: items }];
    return [
      { title: I18n.t('RegisterIntl.near'), data: nearItems },
      { title: I18n.t('RegisterIntl.all'), data: items.filter(({ key }) => !keys.has(key)) },
    ];
  }, [items, near, searchText, chosen]);
  // Without a search this can be a lone near item, so submitting also checks that something was
  // typed.
  const onlyMatch = sections[0]?.data.length === 1 ? sections[0].data[0] : undefined;

  // A title forms the top of its card. An untitled section with items needs no header, as its
  // first row rounds the corners itself; one without items shows the message instead.
  const renderSectionHeader = (title: string, count: number) => {
    if (title) {
      return (
        <View style={[styles.row, styles.first]}>
          <RowsTitle text={title} />
        </View>
      );
    }
    if (count) return null;
    return <Empty bare icon="fangdajing" title={t('RegisterIntl.notFound')} text={t('RegisterIntl.notFoundTip')} />;
  };

  // The section list does the scrolling, so the search field stays in place above it. Taps count
  // as handled while the keyboard is open, so the first tap on a row chooses it.
  return (
    <Screen
      scroll={false}
      top={
        <SearchField
          centred
          value={searchText}
          onChangeText={setSearchText}
          onSubmitEditing={() => searchText && onlyMatch && onChoose(onlyMatch)}
          style={styles.search}
        />
      }
    >
      <SectionList
        role={chosen === undefined ? undefined : 'radiogroup'}
        sections={sections}
        keyExtractor={({ key }) => key}
        keyboardShouldPersistTaps="handled"
        initialNumToRender={14}
        stickySectionHeadersEnabled={false}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          tip && !searchText ? (
            <View style={styles.tip}>
              <Notice tone="primary" text={tip} />
            </View>
          ) : null
        }
        renderSectionHeader={({ section }) => renderSectionHeader(section.title, section.data.length)}
        renderItem={({ item, index, section: { title, data } }) => (
          <View style={[styles.row, !index && !title && styles.first, index === data.length - 1 && styles.last]}>
            <Row
              title={item.title}
              note={item.note}
              chosen={chosen === undefined ? undefined : item.key === chosen}
              arrow={false}
              onPress={() => onChoose(item)}
              lineStyle={index ? undefined : styles.firstLine}
            />
          </View>
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { marginTop: space.xs, marginBottom: space.m },
  list: { padding: space.l, paddingBottom: space.xxl },
  tip: { paddingBottom: space.m },
  // Each section is a card.
  row: { backgroundColor: Colors.bg3, overflow: 'hidden' },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card },
  firstLine: { borderTopWidth: 0 },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card, marginBottom: space.m },
});
