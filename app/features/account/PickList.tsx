import { useMemo, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { NoData } from '#/components/common/NoData';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

/** `words`: what else it can be found by. */
export type Pick = { key: string; title: string; note: string; words?: string };

type Props<P> = {
  items: P[];
  /** Above the list: what choosing does. */
  tip?: string;
  chosen?: string;
  onChoose: (item: P) => void;
};

/** Chooses one of many by its name. The present choice stands first. */
export function PickList<P extends Pick>({ items, tip, chosen, onChoose }: Props<P>) {
  const [wanted, setWanted] = useState('');
  const found = useMemo(() => {
    const text = wanted.trim().toLowerCase();
    const first = items.find(({ key }) => key === chosen);
    if (!text && first) return [first, ...items.filter((item) => item !== first)];
    return items.filter(({ title, note, words = '' }) => `${title} ${note} ${words}`.toLowerCase().includes(text));
  }, [items, wanted, chosen]);
  return (
    <Screen scroll={false} top={<SearchField value={wanted} onChangeText={setWanted} style={styles.search} />}>
      <FlatList
        data={found}
        keyExtractor={({ key }) => key}
        keyboardShouldPersistTaps="handled"
        initialNumToRender={14}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          tip ? (
            <View style={styles.tip}>
              <Notice tone="primary" text={tip} />
            </View>
          ) : null
        }
        ListEmptyComponent={<NoData />}
        renderItem={({ item }) => (
          <Row
            title={item.title}
            note={item.note}
            chosen={chosen === undefined ? undefined : item.key === chosen}
            arrow={false}
            onPress={() => onChoose(item)}
            style={styles.row}
          />
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: space.m },
  list: { paddingBottom: space.xxl },
  tip: { padding: space.l, paddingBottom: space.m },
  row: { backgroundColor: Colors.bg3 },
});
