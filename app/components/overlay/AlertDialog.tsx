import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { AlertButton } from '#/core/overlays';
import { Button } from '../kit/Button';
import { space, type } from '../theme';
import { Surface } from './Surface';

type Props = {
  title?: string;
  message?: string;
  buttons: AlertButton[];
  /** Closes it; runs before the pressed button's own handler. */
  close: () => void;
  onBackdrop?: () => void;
};

/** A question: the act in its title, the effect in one sentence, the verb on the button. */
export function AlertDialog({ title, message, buttons, close, onBackdrop }: Props) {
  const beside = buttons.length === 2 && buttons.every((b) => b.text.length <= 16);
  const ordered = beside ? buttons : [...buttons].sort((a, b) => +(a.style === 'cancel') - +(b.style === 'cancel'));
  return (
    <Surface alert label={title || message} onBackdrop={onBackdrop} style={styles.box}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.words} bounces={false}>
        {title ? <Text style={type.title}>{title}</Text> : null}
        {message ? <Text style={title ? styles.message : styles.alone}>{message}</Text> : null}
      </ScrollView>
      <View style={beside ? styles.beside : styles.stacked}>
        {ordered.map((button, at) => (
          <Button
            // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a question never change places
            key={at}
            type={button.style === 'cancel' ? undefined : button.style === 'danger' ? 'danger' : 'primary'}
            style={beside && styles.half}
            onPress={() => {
              close();
              button.onPress?.();
            }}
          >
            {button.text}
          </Button>
        ))}
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create({
  box: { padding: 20 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  words: { gap: space.s },
  message: { ...type.row, color: type.note.color },
  alone: type.row,
  beside: { flexDirection: 'row', gap: space.m, marginTop: 20 },
  half: { flex: 1 },
  stacked: { gap: 10, marginTop: 20 },
});
