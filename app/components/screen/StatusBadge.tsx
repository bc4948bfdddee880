import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { radius, type Tone, tones, type } from '../theme';

type Props = { text: string; tone?: Tone; style?: StyleProp<ViewStyle>; textStyle?: StyleProp<TextStyle> };

/** A state in one or two words. */
export const StatusBadge = ({ text, tone = 'neutral', style, textStyle }: Props) => (
  <View style={[styles.badge, { backgroundColor: tones[tone].ground }, style]}>
    <Text numberOfLines={2} style={[styles.text, { color: tones[tone].text }, textStyle]}>
      {text}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  badge: { maxWidth: '100%', paddingHorizontal: 8, paddingVertical: 2, borderRadius: radius.full, flexShrink: 0 },
  text: { ...type.note, fontWeight: '600' },
});
