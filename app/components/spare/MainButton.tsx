/*
 * Gives the primary `Button` a fixed size and its own blue.
 */
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Button } from '../kit/Button';

type Props = { value: string; onPress?: () => void; style?: StyleProp<ViewStyle>; textStyle?: StyleProp<TextStyle> };

/**
 * The caller's styles come after the fixed ones, so a single property such as the width can be
 * changed while the others stay.
 */
export const MainButton = ({ value, onPress, style, textStyle }: Props) => (
  <Button type="primary" onPress={onPress} style={[styles.button, style]} textStyle={[styles.text, textStyle]}>
    {value}
  </Button>
);

const styles = StyleSheet.create({
  button: { width: 215, height: 46, backgroundColor: Colors.blue1 },
  text: { fontSize: 18, color: Colors.white },
});
