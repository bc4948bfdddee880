import { StyleSheet, useWindowDimensions, View } from 'react-native';
import type { AlertButton } from '#/core/overlays';
import { Button } from '../kit/Button';
import { textWidth } from '../textWidth';
import { lettersOf, space, type } from '../theme';

/** Roughly, on a button. */
const LETTER_WIDTH = 9;

const widthOf = (text: string) => Math.max(lettersOf(text) * LETTER_WIDTH, textWidth(text, type.name) + 2);

/** Makes the first of two buttons the cancel button, unless their styles say otherwise. */
export const withRoles = <B extends Omit<AlertButton, 'onPress'>>(buttons: B[]): B[] => {
  const [first, ...others] = buttons;
  if (!first || others.length !== 1 || first.style || others[0]?.style === 'cancel') return buttons;
  return [{ ...first, style: 'cancel' }, ...others];
};

/**
 * The buttons of a question: side by side if their labels fit, else one below the other, with cancel last. Of several other
 * buttons, the last is the main one and stands on top.
 */
export function Answers({ buttons }: { buttons: AlertButton[] }) {
  const { width, fontScale } = useWindowDimensions();
  const room = (Math.min(width * 0.795, 360) - 52) / 2 - 2 * space.m;
  const beside = buttons.length === 2 && buttons.every(({ text }) => widthOf(text) * fontScale <= room);
  const main = buttons.findLast(({ style }) => style !== 'cancel');
  const ordered = beside
    ? buttons
    : [...buttons].reverse().sort((a, b) => +(a.style === 'cancel') - +(b.style === 'cancel'));
  return (
    <View style={beside ? styles.beside : styles.stacked}>
      {ordered.map((button, index) => (
        <Button
          // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a question never change places
          key={index}
          type={button.style === 'danger' ? 'danger' : button === main ? 'primary' : undefined}
          style={[styles.button, beside && styles.half]}
          onPress={() => button.onPress?.()}
        >
          {button.text}
        </Button>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  beside: { flexDirection: 'row', gap: space.m },
  stacked: { gap: 10 },
  button: { paddingHorizontal: space.m },
  half: { flex: 1 },
});
