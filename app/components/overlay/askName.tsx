import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { overlays } from '#/core/overlays';
import { space } from '../theme';
import { Surface } from './Surface';
import { TextQuestion } from './TextQuestion';

type Props = {
  title: string;
  /** The name so far. */
  name: string;
  /** What else the new name does. */
  tips?: string;
  /** What is wrong with the name; empty when it may be taken. */
  check: (name: string) => string;
  /** Gets the name without blanks around it. */
  onConfirm: (name: string) => void;
};

function NameQuestion({ title, name, tips, check, onConfirm, close }: Props & { close: () => void }) {
  const [text, setText] = useState(name);
  const [error, setError] = useState('');
  const confirm = () => {
    const typed = text.trim();
    const isNew = !name || typed !== name;
    const wrong = isNew ? check(typed) : '';
    setError(wrong);
    if (wrong) return;
    close();
    if (typed !== name) onConfirm(typed);
  };
  return (
    <Surface label={title} style={styles.box}>
      <TextQuestion {...{ title, tips, text, setText }} errorTxt={error} onCancel={close} onConfirm={confirm} />
    </Surface>
  );
}

/** Asks for another name, until it is one that may be taken. */
export const askName = (question: Props) => {
  overlays.show({ kind: 'element', render: (close) => <NameQuestion {...question} close={close} /> });
};

const styles = StyleSheet.create({ box: { width: 293, padding: 20, gap: space.l } });
