import { useState } from 'react';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { nimboPost } from '#/services/cloud/transport';
import { isMailAddress } from '../shared/accountRules';
import { tellUnactivated } from '../shared/activation';
import { CodeButton } from '../shared/CodeButton';
import { getMailState, isUnactivated, NO_ACCOUNT } from '../shared/mailState';
import type { Reply } from '../shared/refusals';
import { useAccountState } from '../shared/useAccountState';
import { ResetForm } from './ResetForm';

/**
 * Resets the password of an account with a mail address, with a code that is sent there. If the account isn't activated
 * yet, offers to send its activation link instead.
 */
export default function ResetPwdEn({ route }: ScreenProps<'ResetPwdEn'>) {
  const t = I18n.t;
  const [signedInAccount] = useState(useAccountState('nimboAuth')?.account);
  const [account, setAccount] = useState(route.params?.account || signedInAccount || '');
  const { secondsLeft, start: startCountdown } = useCountdown();

  const [fault, setFault] = useState<string>();
  const { run: sendCode, isBusy } = useWrite(
    async () => {
      const { code: state, area } = await getMailState(account);
      if (state === NO_ACCOUNT) throw new Error(t('ForgotPwdIntl.emailNotExist'));
      if (isUnactivated(state)) return { isActive: false, area };
      const { code } = await nimboPost<Reply>('/ssoPass/checkcode', {
        account: account.trim(),
      } satisfies { account: string });
      if (code !== 0) throw new Error(t('ForgotPwdIntl.sendCodeFailed'));
      return { isActive: true };
    },
    [],
    ({ isActive, area }) => {
      if (!isActive) return tellUnactivated(account, area, 'ForgotPwdIntl.cannotReset');
      startCountdown();
      tell('Common.Notice', t('ForgotPwdIntl.sendCodeSuccess'));
    },
    { setFault },
  );
  const requestCode = () =>
    isMailAddress(account) ? sendCode() : tell('RegisterIntl.tip', t('RegisterIntl.rightEmailAdd'));

  return (
    <ResetForm title={signedInAccount && t('userCenterIntl.password')} accountFields={{ account: account.trim() }}>
      {(fieldProps) => (
        <Field
          label={t('ForgotPwdIntl.username')}
          help={t('ForgotPwdIntl.usernameTip')}
          error={fault}
          extra={<CodeButton secondsLeft={secondsLeft} busy={isBusy} onPress={requestCode} />}
        >
          <Input
            value={account}
            editable={!isBusy}
            onChangeText={(text) => {
              setAccount(text);
              setFault(undefined);
            }}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            {...fieldProps}
          />
        </Field>
      )}
    </ResetForm>
  );
}
