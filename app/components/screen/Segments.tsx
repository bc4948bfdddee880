import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { type } from '../theme';
import { FieldContext } from './fieldContext';

type Props<V> = {
  options: { value: V; label: string; disabled?: boolean }[];
  value: V;
  onChange: (value: V) => void;
  disabled?: boolean;
};

/** Two to four short choices side by side. */
export function Segments<V extends string | number | boolean>({ options, value, onChange, disabled }: Props<V>) {
  const { label } = useContext(FieldContext);
  return (
    <View role="radiogroup" aria-label={label} style={[styles.groove, disabled && styles.off]}>
      {options.map((option) => {
        const chosen = option.value === value;
        return (
          <Press
            key={String(option.value)}
            role="radio"
            aria-checked={chosen}
            disabled={disabled || option.disabled}
            onPress={() => onChange(option.value)}
            style={[styles.option, chosen && styles.chosen, option.disabled && styles.off]}
          >
            <Text numberOfLines={1} style={[styles.text, chosen && styles.chosenText]}>
              {option.label}
            </Text>
          </Press>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  groove: { flexDirection: 'row', padding: 3, borderRadius: 12, backgroundColor: Colors.line2 },
  option: {
    flex: 1,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 10,
  },
  chosen: { backgroundColor: Colors.bg3, boxShadow: '0 1px 3px rgba(15, 23, 40, 0.12)' },
  text: { ...type.text, color: Colors.text2 },
  chosenText: { color: Colors.text1, fontWeight: '600' },
  off: { opacity: 0.5 },
});
