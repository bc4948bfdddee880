import { StyleSheet, useWindowDimensions, View } from 'react-native';
import type { AlertButton } from '#/core/overlays';
import { BORDER, Button } from '../kit/Button';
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

const isCancel = ({ style }: AlertButton) => style === 'cancel';

/** Returns the buttons from top to bottom: the last one first, and cancel at the end. */
const mainFirst = (buttons: AlertButton[]) => {
  const reversedButtons = [...buttons].reverse();
  return [...reversedButtons.filter((button) => !isCancel(button)), ...reversedButtons.filter(isCancel)];
};

/**
 * The buttons of a question: side by side if their labels fit, else one below the other, with cancel last. Of several
 * other buttons, the last is the main one and stands on top.
 */
export function Answers({ buttons }: { buttons: AlertButton[] }) {
  const { width, fontScale } = useWindowDimensions();
  // Half of the dialog, less its padding, the gap between the buttons, and the padding and border of a button.
  const labelWidth = (Math.min(width * 0.795, 360) - 52) / 2 - 2 * (space.m + BORDER);
  const isSideBySide = buttons.length === 2 && buttons.every(({ text }) => widthOf(text) * fontScale <= labelWidth);
  const mainButton = buttons.findLast((button) => !isCancel(button));
  const typeOf = (button: AlertButton) => {
    if (button.style === 'danger') return 'danger';
    return button === mainButton ? 'primary' : undefined;
  };
  return (
    <View style={isSideBySide ? styles.beside : styles.stacked}>
      {(isSideBySide ? buttons : mainFirst(buttons)).map((button, index) => (
        <Button
          // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a question never change places
          key={index}
          type={typeOf(button)}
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
