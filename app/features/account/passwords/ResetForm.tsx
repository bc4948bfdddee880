import { type ReactNode, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { AccountForm } from '../shared/AccountForm';
import { isAccountPassword } from '../shared/accountRules';
import { CodeField } from '../shared/CodeField';
import { Fields } from '../shared/Fields';
import { mayUseNetwork } from '../shared/mayUseNetwork';
import { NewPasswordField } from '../shared/NewPasswordField';
import { type FieldPlace, useFieldOrder } from '../shared/useFieldOrder';

type Props = {
  title?: string;
  /** The account's mail address or phone number. */
  accountFields: { account: string } | { tel: string };
  /** Returns the key of the error in the account or the code, or undefined. The cloud checks the rest. */
  findFault?: (captcha: string) => string | undefined;
  /** The field for the account, with the button that sends a code. */
  children: (fieldProps: FieldPlace) => ReactNode;
};

const findPasswordFault = (password: string, repetition: string) => {
  if (!isAccountPassword(password)) return 'account.inputPasswordLabel';
  if (!repetition) return 'account.inputPasswordAgainLabel';
  return password === repetition ? undefined : 'account.passwordNotEqual';
};

/** A form for a new password: the account, a code that is sent to its owner, and the password twice. */
export function ResetForm({ title, accountFields, findFault, children }: Props) {
  const t = I18n.t;
  const [captcha, setCaptcha] = useState('');
  const [password, setPassword] = useState('');
  const [repetition, setRepetition] = useState('');
  useHeader({ title: title ?? t('account.fogetPassword') });

  const submit = async () => {
    if (!(await mayUseNetwork())) return;
    const fault = findFault?.(captcha) ?? findPasswordFault(password.trim(), repetition.trim());
    if (fault) return tell('common.notice', t(fault));
    store.dispatch(appActions.resetPwd({ ...accountFields, password: password.trim(), captcha }));
  };
  const field = useFieldOrder(4, () => void submit());

  return (
    <AccountForm button={t('account.resetPassword')} onSubmit={() => void submit()}>
      <Fields>
        {children(field(0))}
        <CodeField value={captcha} onChangeText={setCaptcha} {...field(1)} />
        <NewPasswordField label={t('account.newPassword')} value={password} onChangeText={setPassword} {...field(2)} />
        <Field label={t('account.confirmNewPwd')}>
          <Input
            value={repetition}
            onChangeText={setRepetition}
            placeholder={t('account.confirmNewPwdRules')}
            secureTextEntry
            autoComplete="new-password"
            {...field(3)}
          />
        </Field>
      </Fields>
    </AccountForm>
  );
}
