import type { ReactNode } from 'react';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { useTypedText } from './useTypedText';

type Props = {
  label: string;
  help: string;
  /** Returns what is wrong with the name, or an empty text. */
  check: (name: string) => string;
  /** Returns null, or why it failed. */
  create: (name: string) => string | null;
  onDone: () => void;
  children?: ReactNode;
};

/** Asks for a name, and creates something with it. `check` and `create` return what is wrong, if anything. */
export function NameForm({ label, help, check, create, onDone, children }: Props) {
  const { typedText, setTypedText, fault, setFault } = useTypedText();
  const save = () => {
    const name = typedText.trim();
    const newFault = check(name) || create(name) || '';
    setFault(newFault);
    if (!newFault) onDone();
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={save}>
          {I18n.t('netBridgeMng.create')}
        </Button>
      }
    >
      <Card>
        <Field label={label} help={help} error={fault}>
          <Input value={typedText} onChangeText={setTypedText} onSubmitEditing={save} autoFocus />
        </Field>
      </Card>
      {children}
    </Screen>
  );
}
