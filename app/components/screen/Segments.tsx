import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { memoControl } from '../kit/memoControl';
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

type SegmentProps = {
  label: string;
  minWidth?: number;
  /** The labels don't fit in their usual size. */
  isSmall: boolean;
  isChosen: boolean;
  disabled?: boolean;
  /** The option can't be chosen, though others can. */
  isUnusable?: boolean;
  onPress: () => void;
};

const Segment = memoControl(({ label, minWidth, isSmall, isChosen, disabled, isUnusable, onPress }: SegmentProps) => (
  <Press
    role="radio"
    aria-checked={isChosen}
    disabled={disabled}
    onPress={onPress}
    style={[styles.option, { minWidth }, isChosen && styles.chosen, isUnusable && unusable]}
    reach={(size.touch - OPTION_HEIGHT) / 2}
  >
    <Text numberOfLines={2} style={[styles.text, isSmall && styles.small, isChosen && styles.chosenText]}>
      {label}
    </Text>
  </Press>
));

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
      {options.map((option, index) => (
        <Segment
          key={String(option.value)}
          label={option.label}
          minWidth={(usualWidths ?? smallWidths)?.[index]}
          isSmall={!usualWidths}
          isChosen={option.value === value}
          disabled={isFixed || option.disabled}
          isUnusable={option.disabled}
          onPress={() => onChange(option.value)}
        />
      ))}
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
