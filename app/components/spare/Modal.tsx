/*
 * Shows questions as overlays that code can open with a plain call, without rendering anything
 * itself. `alert` hands its texts and buttons to `ask`, while `prompt` puts a `Prompt` element on
 * the overlay stack with `showByKey`. `Prompt` holds the typed text in its own state and passes it
 * on when a button or the keyboard's done key answers.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { type AlertButton, overlays } from '#/core/overlays';
import { Answers, withRoles } from '../overlay/Answers';
import { ask, showByKey } from '../overlay/ask';
import { Surface } from '../overlay/Surface';
import { Input } from '../screen/Input';
import { space, type } from '../theme';
import { kitLocale } from './kitLocale';

/**
 * Like an alert's button, except that its handler receives the typed text.
 */
type PromptButton = Omit<AlertButton, 'onPress'> & { onPress?: (text: string) => void };

type PromptProps = {
  title?: string;
  message?: string;
  buttons: PromptButton[];
  secure: boolean;
  initialText: string;
  close: () => void;
};

/** Asks for one line of text. The handler of the button that the user presses gets it. */
function Prompt({ title, message, buttons, secure, initialText, close }: PromptProps) {
  const [text, setText] = useState(initialText);
  // Closes before it runs the handler, so that a handler which opens another question doesn't have
  // this one still above or below it.
  const answer = (button?: PromptButton) => {
    close();
    button?.onPress?.(text);
  };
  // The keyboard's done key answers with the last button that doesn't cancel. If there is none, it
  // only closes the prompt.
  const confirmation = buttons.findLast(({ style }) => style !== 'cancel');
  return (
    <Surface label={title || message} style={styles.box}>
      <View style={styles.words}>
        {title ? <Text style={type.title}>{title}</Text> : null}
        {message ? <Text style={styles.message}>{message}</Text> : null}
      </View>
      <Input
        autoFocus
        accessibilityLabel={title || message}
        value={text}
        onChangeText={setText}
        secureTextEntry={secure || undefined}
        returnKeyType="done"
        onSubmitEditing={() => answer(confirmation)}
      />
      <Answers buttons={buttons.map((button) => ({ ...button, onPress: () => answer(button) }))} />
    </Surface>
  );
}

/** Questions above all screens. Both return a key for `Portal.remove`. */
export const Modal = {
  /** Of two buttons, the first one cancels. `cancelable` false: only the buttons close it. */
  alert: (title = '', content = '', buttons: AlertButton[] = [], options: { cancelable?: boolean } = {}) =>
    ask({
      title,
      message: content,
      buttons: buttons.length ? buttons : [{ text: kitLocale.okText }],
      cancelable: options.cancelable,
    }),
  /** Asks for one line. The buttons' handlers, or the one handler on confirmation, get the text. */
  prompt: (
    title = '',
    message = '',
    answer?: ((text: string) => void) | PromptButton[],
    kind: 'default' | 'secure-text' = 'default',
    text = '',
  ) => {
    // A single handler becomes the second of two buttons, after a cancel button without a handler.
    // Neither has a `style` here, so the searches for 'cancel' depend on the roles that
    // `withRoles` returns.
    const buttons = withRoles(
      Array.isArray(answer) ? answer : [{ text: kitLocale.cancelText }, { text: kitLocale.okText, onPress: answer }],
    );
    // `onBack` uses the key that this call returns, which works because it runs only after the
    // assignment. The type is written out since the initialiser refers to the constant itself.
    const key: number = showByKey({
      kind: 'element',
      // Going back counts as cancelling: the cancel button's handler gets an empty string, not
      // what was typed. Returning true marks the event as handled.
      onBack: () => {
        overlays.close(key);
        buttons.find(({ style }) => style === 'cancel')?.onPress?.('');
        return true;
      },
      render: (close) => (
        <Prompt
          title={title}
          message={message}
          buttons={buttons}
          secure={kind === 'secure-text'}
          initialText={text}
          close={close}
        />
      ),
    });
    return key;
  },
};

const styles = StyleSheet.create({
  box: { padding: 20, gap: space.l },
  words: { gap: space.xs },
  message: { ...type.text, color: Colors.text2 },
});
