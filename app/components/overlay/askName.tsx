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
  /** The id of what is renamed. If its new name is refused, the next question begins with that name. */
  id?: string;
  /** What else the new name does. */
  tips?: string;
  /** The label of the confirm button, if it does more than rename. */
  act?: string;
  /** Returns what is wrong with the name, or '' if it is valid. */
  check: (name: string) => string;
  /** Gets the name without blanks around it. */
  onConfirm: (name: string) => void;
};

/** The last name that was sent. If `name` is still the current one, it was refused. */
let sent: { id: string; name: string; typed: string } | undefined;

function NameQuestion({ title, name, id, tips, act, check, onConfirm, close }: Props & { close: () => void }) {
  const [text, setText] = useState(sent && sent.id === id && sent.name === name ? sent.typed : name);
  const [error, setError] = useState('');
  const confirm = () => {
    const typed = text.trim();
    const isNew = !name || typed !== name;
    const wrong = isNew ? check(typed) : '';
    setError(wrong);
    if (wrong) return;
    close();
    sent = id && typed !== name ? { id, name, typed } : undefined;
    if (typed !== name) onConfirm(typed);
  };
  const cancel = () => {
    sent = undefined;
    close();
  };
  return (
    <Surface label={title} style={styles.box}>
      <TextQuestion {...{ title, tips, act, text, setText }} errorTxt={error} onCancel={cancel} onConfirm={confirm} />
    </Surface>
  );
}

/** Asks for a new name until `check` accepts it. */
export const askName = (question: Props) => {
  overlays.show({ kind: 'element', render: (close) => <NameQuestion {...question} close={close} /> });
};

const styles = StyleSheet.create({ box: { width: 293, padding: 20, gap: space.l } });
