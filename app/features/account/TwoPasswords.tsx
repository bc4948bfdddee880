import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';
import { isAccountPassword } from './accountRules';

type Pair = [password: string, repetition: string];
type Props = { value: Pair; onChange: (value: Pair) => void; inputs: [InputProps, InputProps] };

/** The key of what is wrong with a new password and its repetition. */
export const passwordProblem = ([password, repetition]: Pair): string | undefined => {
  if (!isAccountPassword(password.trim())) return 'account.inputPasswordLabel';
  if (!repetition.trim()) return 'account.inputPasswordAgainLabel';
  if (password.trim() !== repetition.trim()) return 'account.passwordNotEqual';
  return undefined;
};

/** A new password, and the same once more. */
export const TwoPasswords = ({ value: [password, repetition], onChange, inputs: [first, second] }: Props) => (
  <>
    <Field label={I18n.t('account.newPassword')} help={I18n.t('account.passwordHelp')}>
      <Input
        value={password}
        onChangeText={(text) => onChange([text, repetition])}
        placeholder={I18n.t('account.newPasswordRules')}
        secureTextEntry
        autoComplete="new-password"
        {...first}
      />
    </Field>
    <Field label={I18n.t('account.confirmNewPwd')}>
      <Input
        value={repetition}
        onChangeText={(text) => onChange([password, text])}
        placeholder={I18n.t('account.confirmNewPwdRules')}
        secureTextEntry
        autoComplete="new-password"
        {...second}
      />
    </Field>
  </>
);
