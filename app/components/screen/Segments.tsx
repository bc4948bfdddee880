import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { useLeastWidths } from '../textWidth';
import { size, space, type, unusable } from '../theme';
import { useControlName, useIsFixed } from './fieldContext';

type Props<V> = {
  options: { value: V; label: string; disabled?: boolean }[];
  value: V;
  onChange: (value: V) => void;
  disabled?: boolean;
};

/**
 * Two to four short choices side by side, of which the user presses one. If the labels don't fit, they have smaller
 * letters.
 */
export function Segments<V extends string | number | boolean>({ options, value, onChange, disabled }: Props<V>) {
  const labelsIn = (letters: TextStyle & { fontSize: number }) => options.map(({ label: text }) => ({ text, letters }));
  const edges = { around: 4 * space.l + 2 * GROOVE_PADDING, inside: 2 * OPTION_PADDING };
  const usualWidths = useLeastWidths(labelsIn(type.label), edges);
  const smallWidths = useLeastWidths(labelsIn(SMALL_LETTERS), edges);
  const isFixed = useIsFixed(disabled);
  return (
    <View role="radiogroup" aria-label={useControlName()} style={[styles.groove, isFixed && unusable]}>
      {options.map((option, index) => {
        const isChosen = option.value === value;
        return (
          <Press
            key={String(option.value)}
            role="radio"
            aria-checked={isChosen}
            disabled={isFixed || option.disabled}
            onPress={() => onChange(option.value)}
            style={[
              styles.option,
              { minWidth: (usualWidths ?? smallWidths)?.[index] },
              isChosen && styles.chosen,
              option.disabled && unusable,
            ]}
            reach={(size.touch - OPTION_HEIGHT) / 2}
          >
            <Text numberOfLines={2} style={[styles.text, !usualWidths && styles.small, isChosen && styles.chosenText]}>
              {option.label}
            </Text>
          </Press>
        );
      })}
    </View>
  );
}

const OPTION_HEIGHT = 38;
const GROOVE_PADDING = 3;
const OPTION_PADDING = 6;
const SMALL_LETTERS = { ...type.note, fontWeight: '600' } as const;

const styles = StyleSheet.create({
  groove: { flexDirection: 'row', padding: GROOVE_PADDING, borderRadius: 12, backgroundColor: Colors.line2 },
  option: {
    // A long word gets more room than a short one.
    flexGrow: 1,
    flexShrink: 1,
    minHeight: OPTION_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: OPTION_PADDING,
    borderRadius: 10,
  },
  chosen: { backgroundColor: Colors.bg3, boxShadow: '0 1px 3px rgba(15, 23, 40, 0.12)' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
  small: { fontSize: type.note.fontSize, lineHeight: type.note.lineHeight },
  chosenText: { color: Colors.text1, fontWeight: '600' },
});
