import { useState } from 'react';
import { complaint } from '#/components/form/FormInput';
import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';

type Props = Omit<InputProps, 'value' | 'onChangeText' | 'onBlur'> & {
  label: string;
  required?: boolean;
  help?: string;
  value: string;
  onChangeText: (text: string) => void;
  rule?: Parameters<typeof complaint>[1];
};

/** A text field that shows what is wrong once the user leaves it. */
export function CheckedField({ label, required, help, rule, value, ...input }: Props) {
  const [wasLeft, setWasLeft] = useState(false);
  const fault = required && !value ? I18n.t('components.required') : complaint(value, rule);
  return (
    <Field {...{ label, required, help }} error={wasLeft ? fault : undefined}>
      <Input {...input} value={value} onBlur={() => setWasLeft(true)} />
    </Field>
  );
}
