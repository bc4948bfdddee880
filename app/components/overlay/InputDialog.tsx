import { useState } from 'react';
import { StyleSheet, type TextInputProps } from 'react-native';
import { space } from '../theme';
import { Floating } from './Floating';
import { Surface } from './Surface';
import { type QuestionProps, TextQuestion } from './TextQuestion';

type Props = QuestionProps & {
  /** Absent counts as true: such an owner mounts the dialog only while it is needed. */
  visible?: boolean;
  /** Every change of the text. */
  onChange?: (text: string) => void;
  errorTxt?: string;
  tips?: string;
  keyboardType?: TextInputProps['keyboardType'];
};

/** Asks for one text. It keeps what was typed for as long as it exists. */
export function InputDialog({ visible = true, defaultValue = '', onChange, ...ask }: Props) {
  const [text, setText] = useState(defaultValue);
  if (!visible) return null;
  const change = (next: string) => {
    setText(next);
    onChange?.(next);
  };
  const onBack = () => {
    ask.onCancel?.();
    return true;
  };
  return (
    <Floating onBack={onBack}>
      <Surface backdropOpacity={0.5} label={ask.title} style={styles.window}>
        <TextQuestion {...ask} text={text} setText={change} />
      </Surface>
    </Floating>
  );
}

const styles = StyleSheet.create({ window: { width: 293, padding: 20, gap: space.l } });
