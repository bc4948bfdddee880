import { useMemo, useState } from 'react';
import { SectionList, StyleSheet, Text, View } from 'react-native';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { matching, type Pick } from './pick';

type Props<P> = {
  items: P[];
  /** Keys of those that the user is likeliest to want. */
  near: string[];
  /** Above the list: what choosing does. */
  tip?: string;
  chosen?: string;
  onChoose: (item: P) => void;
};

/** Chooses one of many by its name. What is chosen now and what lies near stand first. */
export function PickList<P extends Pick>({ items, near, tip, chosen, onChoose }: Props<P>) {
  const t = I18n.t;
  const [wanted, setWanted] = useState('');
  const sections = useMemo(() => {
    if (wanted.trim()) return [{ title: '', data: matching(items, wanted) }];
    const keys = new Set([chosen, ...near]);
    const first = [...keys].flatMap((key) => items.find((item) => item.key === key) ?? []);
    if (!first.length) return [{ title: '', data: items }];
    return [
      { title: I18n.t('RegisterIntl.near'), data: first },
      { title: I18n.t('RegisterIntl.all'), data: items.filter(({ key }) => !keys.has(key)) },
    ];
  }, [items, near, wanted, chosen]);
  const only = sections[0]?.data.length === 1 ? sections[0].data[0] : undefined;

  return (
    <Screen
      scroll={false}
      top={
        <SearchField
          centred
          value={wanted}
          onChangeText={setWanted}
          onSubmitEditing={() => wanted && only && onChoose(only)}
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
          tip && !wanted ? (
            <View style={styles.tip}>
              <Notice tone="primary" text={tip} />
            </View>
          ) : null
        }
        renderSectionHeader={({ section: { title, data } }) =>
          title ? (
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
          ) : data.length ? null : (
            <Empty bare icon="fangdajing" title={t('RegisterIntl.notFound')} text={t('RegisterIntl.notFoundTip')} />
          )
        }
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
  search: { marginTop: space.xs, marginBottom: space.m },
  list: { paddingBottom: space.xxl },
  tip: { padding: space.l, paddingBottom: space.m },
  title: { ...type.label, color: Colors.text2, padding: space.l, paddingTop: space.m, paddingBottom: space.s },
  row: { backgroundColor: Colors.bg3 },
});
