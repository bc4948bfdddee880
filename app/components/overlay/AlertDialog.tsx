import { ScrollView, StyleSheet, Text } from 'react-native';
import type { AlertButton } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { space, type } from '../theme';
import { Answers } from './Answers';
import { Surface } from './Surface';

type Props = {
  title?: string;
  message?: string;
  buttons: AlertButton[];
  /** Closes it; runs before the pressed button's own handler. */
  close: () => void;
  onBackdrop?: () => void;
};

/** A dialog with a title, a message and buttons. A press on a button closes it and then does what the button is for. */
export function AlertDialog({ title, message, buttons, close, onBackdrop }: Props) {
  // "Please note" says nothing, so the message is larger.
  const isGeneral = !!message && title === I18n.t('common.notice');
  return (
    <Surface alert label={title || message} onBackdrop={onBackdrop} style={styles.box}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.words} bounces={false}>
        {title ? <Text style={isGeneral ? type.note : type.title}>{title}</Text> : null}
        {message ? <Text style={title && !isGeneral ? styles.message : type.row}>{message}</Text> : null}
      </ScrollView>
      <Answers
        buttons={buttons.map((button) => ({
          ...button,
          onPress: () => {
            close();
            button.onPress?.();
          },
        }))}
      />
    </Surface>
  );
}

const styles = StyleSheet.create({
  box: { padding: 20, gap: 20 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  words: { gap: space.s },
  message: { ...type.row, color: type.note.color },
});
