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
let lastSent: { id: string; name: string; newName: string } | undefined;

/**
 * Asks for a new name, and stays open until `check` accepts it. If the thing `id` still has its old name although the
 * user has just renamed it, saving has failed: the field then begins with the name that he wanted.
 */
function NameQuestion({ title, name, id, tips, act, check, onConfirm, close }: Props & { close: () => void }) {
  const refusedName = lastSent && lastSent.id === id && lastSent.name === name ? lastSent.newName : undefined;
  const [text, setText] = useState(refusedName ?? name);
  const [error, setError] = useState('');
  const change = (typedText: string) => {
    setText(typedText);
    setError('');
  };
  const confirm = () => {
    const newName = text.trim();
    const isChanged = newName !== name;
    const fault = isChanged || !name ? check(newName) : '';
    setError(fault);
    if (fault) return;
    close();
    lastSent = id && isChanged ? { id, name, newName } : undefined;
    if (isChanged) onConfirm(newName);
  };
  const cancel = () => {
    lastSent = undefined;
    close();
  };
  return (
    <Surface label={title} style={styles.box}>
      <TextQuestion
        {...{ title, tips, act, text }}
        setText={change}
        errorTxt={error}
        onCancel={cancel}
        onConfirm={confirm}
      />
    </Surface>
  );
}

/** Asks for a new name until `check` accepts it. */
export const askName = (question: Props) => {
  overlays.show({
    kind: 'element',
    isDialog: true,
    render: (close) => <NameQuestion {...question} close={close} />,
  });
};

const styles = StyleSheet.create({ box: { width: 293, padding: 20, gap: space.l } });
