import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { space, type } from '../theme';
import { useTabStrip } from './useTabStrip';

type Props<V> = { tabs: { value: V; label: string; count?: number }[]; value: V; onChange: (value: V) => void };

/** Views of one screen, under its header. */
export function Tabs<V extends string | number>({ tabs, value, onChange }: Props<V>) {
  const { strip, place } = useTabStrip(value, space.xxl);
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.row}
    >
      <View role="tablist" style={styles.row}>
        {tabs.map((tab) => {
          const chosen = tab.value === value;
          return (
            <Press
              key={tab.value}
              role="tab"
              aria-selected={chosen}
              onPress={() => onChange(tab.value)}
              onLayout={place(tab.value)}
              reach={space.m}
              style={[styles.tab, chosen && styles.chosen]}
            >
              <Text style={[styles.text, chosen && styles.chosenText]}>
                {tab.label}
                {tab.count === undefined ? '' : ` (${tab.count})`}
              </Text>
            </Press>
          );
        })}
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0 },
  row: { flexDirection: 'row', gap: space.xl },
  tab: { height: 44, justifyContent: 'center', borderBottomWidth: 2, borderColor: 'transparent', outlineOffset: -2 },
  chosen: { borderColor: Colors.primary5 },
  text: { ...type.text, color: Colors.text2 },
  chosenText: { color: Colors.primary5, fontWeight: '600' },
});
