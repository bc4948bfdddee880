import type { StyleProp } from 'react-native';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { hairline, type } from '../theme';

type AnswerButton = {
  text: string;
  /** Without it the answer is disabled. */
  onPress?: () => void;
  style?: StyleProp<TextStyle>;
};

/** The foot of a prompt: cancel and confirm as plain words, with a thin line between them. */
export const AnswerRow = ({ cancel, confirm }: { cancel?: AnswerButton; confirm: AnswerButton }) => (
  <View style={styles.row}>
    {cancel ? (
      <Press disabled={!cancel.onPress} onPress={cancel.onPress} style={styles.answer} pressedStyle={styles.pressed}>
        <Text style={[styles.cancel, cancel.style]}>{cancel.text}</Text>
      </Press>
    ) : null}
    <Press
      disabled={!confirm.onPress}
      onPress={confirm.onPress}
      style={[styles.answer, cancel && styles.second]}
      pressedStyle={styles.pressed}
    >
      <Text style={[styles.confirm, !confirm.onPress && styles.off, confirm.style]}>{confirm.text}</Text>
    </Press>
  </View>
);

const styles = StyleSheet.create({
  row: { ...hairline, minHeight: 54, flexDirection: 'row' },
  answer: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 12, outlineOffset: -3 },
  second: { borderLeftWidth: StyleSheet.hairlineWidth, borderColor: Colors.line2 },
  pressed: { backgroundColor: Colors.bg1 },
  cancel: { ...type.row, color: Colors.text2, textAlign: 'center' },
  confirm: { ...type.name, color: Colors.primary5, textAlign: 'center' },
  off: { color: Colors.text2 },
});
