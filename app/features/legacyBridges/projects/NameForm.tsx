import type { ReactNode } from 'react';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { useTyped } from './useTyped';

type Props = {
  label: string;
  help: string;
  /** What is wrong with the name; empty when it may be taken. */
  check: (name: string) => string;
  /** Gives null, or why there is nothing new. */
  create: (name: string) => string | null;
  onDone: () => void;
  children?: ReactNode;
};

/** Whatever begins with nothing but its name. */
export function NameForm({ label, help, check, create, onDone, children }: Props) {
  const { typed, change, fault, setFault } = useTyped();
  const save = () => {
    const name = typed.trim();
    const wrong = check(name) || create(name) || '';
    setFault(wrong);
    if (!wrong) onDone();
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
          <Input value={typed} onChangeText={change} onSubmitEditing={save} autoFocus />
        </Field>
      </Card>
      {children}
    </Screen>
  );
}
