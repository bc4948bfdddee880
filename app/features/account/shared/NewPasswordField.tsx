import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';

type Props = Omit<InputProps, 'error'> & { label: string; error?: string };

/** A field for a new password, with its rule. */
export const NewPasswordField = ({ label, error, ...input }: Props) => (
  <Field label={label} help={I18n.t('account.passwordHelp')} error={error}>
    <Input placeholder={I18n.t('account.newPasswordRules')} secureTextEntry autoComplete="new-password" {...input} />
  </Field>
);
