/*
 * Draws pressable text in the label style, for actions such as deleting a range from the head of
 * its card.
 */
import { StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Props = { text: string; disabled?: boolean; onPress: () => void };

/** A button among lines of text, as wide as its text. */
export const WordButton = ({ text, disabled, onPress }: Props) => (
  <Press disabled={disabled} reach={12} onPress={onPress}>
    <Text style={[styles.word, disabled && styles.off]}>{text}</Text>
  </Press>
);

/**
 * `off` stands last in the style array, so its colour replaces that of `word`.
 */
const styles = StyleSheet.create({
  word: { ...type.label, color: Colors.primary5 },
  off: { color: Colors.text2 },
});
