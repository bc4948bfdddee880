import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props<V> = {
  label: string;
  choices: { value: V; title: string; note: string }[];
  value: V;
  onChange: (value: V) => void;
};

/** Draws the choices side by side, each with a line that says what it means. The user chooses one of them. */
export function Tiles<V extends string | number>({ label, choices, value, onChange }: Props<V>) {
  return (
    <View style={styles.group}>
      <Text style={type.label}>{label}</Text>
      <View role="radiogroup" aria-label={label} style={styles.tiles}>
        {choices.map(({ value: tileValue, title, note }) => (
          <Press
            key={tileValue}
            role="radio"
            aria-checked={tileValue === value}
            onPress={() => onChange(tileValue)}
            style={[styles.tile, tileValue === value && styles.chosen]}
            pressedStyle={styles.pressed}
          >
            <Text style={[type.name, tileValue === value && styles.chosenTitle]}>{title}</Text>
            <Text style={type.note}>{note}</Text>
          </Press>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  group: { gap: space.s },
  tiles: { flexDirection: 'row', gap: space.m },
  // The padding makes up for the border, so that nothing moves when another tile is chosen.
  tile: {
    flex: 1,
    gap: 2,
    padding: space.m + 2 - StyleSheet.hairlineWidth,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line1,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
  },
  chosen: { padding: space.m, borderWidth: 2, borderColor: Colors.primary5 },
  chosenTitle: { color: Colors.primary5 },
  pressed: { backgroundColor: Colors.primary01 },
});
