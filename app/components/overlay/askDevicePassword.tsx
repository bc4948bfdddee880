import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { overlays } from '#/core/overlays';
import type { PasswordScreen } from '#/model/onSite/reLogin';
import { space } from '../theme';
import { Surface } from './Surface';
import { TextQuestion } from './TextQuestion';

type Props = { title: string; answer: (password?: string) => void; close: () => void };

function PasswordQuestion({ title, answer, close }: Props) {
  const [text, setText] = useState('');
  // However it goes away, whoever waits hears of it.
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
          answer(password);
          close();
        }}
      />
    </Surface>
  );
}

/** Asks for the password of a device: what was typed, or nothing when the user called it off. */
export const askDevicePassword = (title: string): Promise<string | undefined> =>
  new Promise((resolve) => {
    overlays.show({
      kind: 'element',
      render: (close) => <PasswordQuestion title={title} answer={resolve} close={close} />,
    });
  });

/** The same question for `kestroReLogin`. */
export const passwordScreen = (title: string, onInputPwdCancel = () => {}): PasswordScreen => ({
  onInputPwdCancel,
  setState: async ({ onInputPwdConfirm, onInputPwdCancel: callOff }) => {
    if (!onInputPwdConfirm) return;
    const password = await askDevicePassword(title);
    if (password === undefined) callOff?.();
    else onInputPwdConfirm(password);
  },
});

const styles = StyleSheet.create({ box: { width: 293, padding: 20, gap: space.l } });
