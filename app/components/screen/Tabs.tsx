import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { space, type } from '../theme';

type Props<V> = { tabs: { value: V; label: string; count?: number }[]; value: V; onChange: (value: V) => void };

/** On a narrow screen the chosen tab may stand beyond the edge. */
const bringIntoView = (strip: ScrollView | null, x = 0) => strip?.scrollTo({ x: x - space.xxl });

/** Views of one screen, under its header. */
export function Tabs<V extends string | number>({ tabs, value, onChange }: Props<V>) {
  const strip = useRef<ScrollView>(null);
  const places = useRef(new Map<V, number>());
  useEffect(() => bringIntoView(strip.current, places.current.get(value)), [value]);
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
              onLayout={({ nativeEvent: { layout } }) => {
                places.current.set(tab.value, layout.x);
                if (chosen) bringIntoView(strip.current, layout.x);
              }}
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
