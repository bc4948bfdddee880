import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { type QuestionProps, TextQuestion } from '../overlay/TextQuestion';
import { radius, shadow, space } from '../theme';

type Props = QuestionProps & {
  /** Called by the eye. Has to flip `secureTextEntry`. */
  togglePassword?: () => void;
};

/**
 * Asks for a text, like `InputDialog`, but without the dimmed background: the component around it draws that. The field
 * is emptied after each answer.
 */
export function InlineInputDialog({ defaultValue = '', togglePassword, onCancel, onConfirm, ...question }: Props) {
  const [text, setText] = useState(defaultValue);
  return (
    <View style={styles.inline}>
      <TextQuestion
        {...question}
        text={text}
        setText={setText}
        onToggleSecure={togglePassword}
        onCancel={() => {
          onCancel?.();
          setText('');
        }}
        onConfirm={(answer) => {
          onConfirm?.(answer);
          setText('');
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  inline: {
    width: 300,
    minHeight: 220,
    justifyContent: 'space-between',
    padding: 20,
    gap: space.l,
    borderRadius: radius.dialog,
    backgroundColor: Colors.bg3,
    ...shadow.raised,
  },
});
