import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { space } from '../theme';
import { Surface } from './Surface';
import { TextQuestion } from './TextQuestion';

type Props = { title: string; answer: (password?: string) => void; close: () => void };

/** Asks for the password of a device. `answer` gets it, or nothing if the user closes the dialog. */
export function PasswordQuestion({ title, answer, close }: Props) {
  const [text, setText] = useState('');
  // Answers the caller however the dialog is closed. After a password, this second answer has no effect.
  useEffect(() => () => answer(), [answer]);
  return (
    <Surface label={title} style={styles.box}>
      <TextQuestion
        title={title}
        secureTextEntry
        text={text}
        setText={setText}
        onCancel={close}
        onConfirm={(password) => {
          // "Done" may have been pressed only to close the phone's keyboard.
          if (!password) return;
          answer(password);
          close();
        }}
      />
    </Surface>
  );
}

const styles = StyleSheet.create({ box: { width: 293, padding: 20, gap: space.l } });
