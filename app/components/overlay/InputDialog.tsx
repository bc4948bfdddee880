import { useState } from 'react';
import { StyleSheet, type TextInputProps } from 'react-native';
import { space } from '../theme';
import { Floating } from './Floating';
import { Surface } from './Surface';
import { type QuestionProps, TextQuestion } from './TextQuestion';

type Props = QuestionProps & {
  /** True by default, for owners that mount the dialog only while it is needed. */
  visible?: boolean;
  /** Gets the text after each change. */
  onChange?: (text: string) => void;
  errorTxt?: string;
  tips?: string;
  keyboardType?: TextInputProps['keyboardType'];
};

/** Asks for a text. While it is hidden, it keeps what was typed. */
export function InputDialog({ visible = true, defaultValue = '', onChange, ...question }: Props) {
  const [text, setText] = useState(defaultValue);
  if (!visible) return null;
  const change = (typedText: string) => {
    setText(typedText);
    onChange?.(typedText);
  };
  const onBack = () => {
    question.onCancel?.();
    return true;
  };
  return (
    <Floating onBack={onBack}>
      <Surface backdropOpacity={0.5} label={question.title} style={styles.window}>
        <TextQuestion {...question} text={text} setText={change} />
      </Surface>
    </Floating>
  );
}

const styles = StyleSheet.create({ window: { width: 293, padding: 20, gap: space.l } });
