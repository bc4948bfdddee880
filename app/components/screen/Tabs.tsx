import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { textWidth } from '../textWidth';
import { space, type } from '../theme';
import { useTabStrip } from './useTabStrip';

type Tab<V> = {
  value: V;
  label: string;
  /** If it comes later, say `undefined` until then: its room is kept, so that the other tabs don't move. */
  count?: number;
};

type Props<V> = { tabs: Tab<V>[]; value: V; onChange: (value: V) => void };

/**
 * A strip of tabs under the header, with which the user changes between the views of a screen. A tab may say how many
 * entries it has.
 */
export function Tabs<V extends string | number>({ tabs, value, onChange }: Props<V>) {
  const { strip, noteOffset } = useTabStrip(value, space.xxl);
  const { fontScale } = useWindowDimensions();
  /** Keeps room for a count that comes later, so that the other tabs don't move then. */
  const roomOf = (tab: Tab<V>) =>
    'count' in tab ? { minWidth: textWidth(`${tab.label} (00)`, styles.chosenText) * fontScale } : undefined;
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
          const isChosen = tab.value === value;
          return (
            <Press
              key={tab.value}
              role="tab"
              aria-selected={isChosen}
              onPress={() => onChange(tab.value)}
              onLayout={noteOffset(tab.value)}
              reach={space.m}
              style={[styles.tab, roomOf(tab)]}
            >
              <View style={[styles.face, isChosen && styles.chosen]}>
                <Text style={[styles.text, isChosen && styles.chosenText]}>
                  {tab.label}
                  {tab.count === undefined ? '' : ` (${tab.count})`}
                </Text>
              </View>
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
  tab: { flexDirection: 'row', outlineOffset: -2 },
  face: { height: 44, justifyContent: 'center', borderBottomWidth: 2, borderColor: 'transparent' },
  chosen: { borderColor: Colors.primary5 },
  text: { ...type.text, color: Colors.text2 },
  chosenText: { ...type.text, color: Colors.primary5, fontWeight: '600' },
});
