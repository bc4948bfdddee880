import { type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';

type Props = { value: string; onPress?: () => void; style?: StyleProp<ViewStyle>; textStyle?: StyleProp<TextStyle> };

export const MainButton = ({ value, onPress, style, textStyle }: Props) => (
  <Press onPress={onPress} style={[styles.button, style]} pressedStyle={styles.pressed}>
    <Text style={[styles.text, textStyle]}>{value}</Text>
  </Press>
);

const styles = StyleSheet.create({
  button: {
    width: 215,
    height: 46,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.blue1,
  },
  pressed: { backgroundColor: Colors.primary6 },
  text: { fontSize: 18, fontWeight: '600', color: Colors.white },
});
