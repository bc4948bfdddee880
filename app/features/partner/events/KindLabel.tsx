import { StyleSheet, Text, View } from 'react-native';
import { radius, type as texts } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScheduleTypeEntry } from './eventCalls';
import { kindColor, kindName } from './kinds';

type Props = { kinds: ScheduleTypeEntry[]; type?: number; filled?: boolean };

/** Shows the name of an event's kind in the colour of that kind. Unknown kinds show nothing. */
export function KindLabel({ kinds, type, filled }: Props) {
  const name = kindName(kinds, type);
  if (!name || type === undefined) return null;
  const color = kindColor(type);
  return (
    <View style={[styles.label, { borderColor: color }, filled && { backgroundColor: color }]}>
      <Text numberOfLines={1} style={[styles.text, { color: filled ? textColorOn(color) : Colors.text1 }]}>
        {name}
      </Text>
    </View>
  );
}

/** Returns a text colour that can be read on this one. */
const textColorOn = (color: string) => {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((index) => Number.parseInt(color.slice(index, index + 2), 16));
  return red * 0.3 + green * 0.59 + blue * 0.11 > 110 ? Colors.text0 : Colors.white;
};

const styles = StyleSheet.create({
  label: { borderWidth: 1, borderRadius: radius.full, paddingHorizontal: 8, paddingVertical: 1, flexShrink: 1 },
  text: { ...texts.note, fontWeight: '600' },
});
