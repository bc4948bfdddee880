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
  const [first, second] = buttons;
  if (!first || !second || buttons.length > 2) return buttons;
  const hasCancel = !!first.style || second.style === 'cancel';
  return hasCancel ? buttons : [{ ...first, style: 'cancel' }, second];
};

/**
 * The buttons of a question: side by side if their labels fit, else one below the other, with cancel last. Of several other
 * buttons, the last is the main one and stands on top.
 */
export function Answers({ buttons }: { buttons: AlertButton[] }) {
  const { width, fontScale } = useWindowDimensions();
  const labelWidth = (Math.min(width * 0.795, 360) - 52) / 2 - 2 * space.m;
  const isSideBySide = buttons.length === 2 && buttons.every(({ text }) => widthOf(text) * fontScale <= labelWidth);
  const mainButton = buttons.findLast(({ style }) => style !== 'cancel');
  const orderedButtons = isSideBySide
    ? buttons
    : [...buttons].reverse().sort((a, b) => +(a.style === 'cancel') - +(b.style === 'cancel'));
  return (
    <View style={isSideBySide ? styles.beside : styles.stacked}>
      {orderedButtons.map((button, index) => (
        <Button
          // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a question never change places
          key={index}
          type={button.style === 'danger' ? 'danger' : button === mainButton ? 'primary' : undefined}
          style={[styles.button, isSideBySide && styles.half]}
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
