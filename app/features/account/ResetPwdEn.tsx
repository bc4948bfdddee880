import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Text } from 'react-native';
import { tell } from '#/components/overlay/tell';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { nimboPost } from '#/services/cloud/transport';
import { isMailAddress } from './accountRules';
import { tellUnactivated } from './activation';
import { CodeButton } from './CodeButton';
import { ResetForm } from './ResetForm';
import { messageOf, type Reply } from './refusals';
import { getMailState, isUnactivated, NO_ACCOUNT } from './registration';
import { useAccountState } from './useAccountState';
import { useCountdown } from './useCountdown';

/** A new password for an account that is known by its mail address. */
export default function ResetPwdEn() {
  const t = I18n.t;
  const navigation = useNavigation();
  const [own] = useState(useAccountState('nimboAuth')?.account);
  const [account, setAccount] = useState(own ?? '');
  const [fetchVerifyCode, setFetching] = useState(false);
  const { left, start } = useCountdown();

  const sendCode = async () => {
    const { code: state, area } = await getMailState(account);
    if (!navigation.isFocused()) return;
    if (isUnactivated(state)) return tellUnactivated(account, area, 'ForgotPwdIntl.cannotReset');
    if (state === NO_ACCOUNT) return tell('Common.Notice', t('ForgotPwdIntl.emailNotExist'));
    const { code } = await nimboPost<Reply>('/ssoPass/checkcode', { account: account.trim() });
    if (!navigation.isFocused()) return;
    if (code !== 0) return toast.showCenterTips(t('ForgotPwdIntl.sendCodeFailed'));
    start();
    tell('Common.Notice', t('ForgotPwdIntl.sendCodeSuccess'));
  };

  const requestCode = async () => {
    if (!isMailAddress(account)) return tell('RegisterIntl.tip', t('RegisterIntl.rightEmailAdd'));
    setFetching(true);
    try {
      await sendCode();
    } catch (error) {
      if (navigation.isFocused()) tell('Common.Notice', messageOf(error));
    } finally {
      setFetching(false);
    }
  };

  return (
    <ResetForm title={own && t('userCenterIntl.password')} owner={{ account: account.trim() }}>
      {(place) => (
        <Field
          label={t('ForgotPwdIntl.username')}
          extra={<Text style={type.note}>{t('ForgotPwdIntl.usernameTip')}</Text>}
        >
          <Input
            value={account}
            onChangeText={setAccount}
            placeholder={t('ForgotPwdIntl.enterEmail')}
            keyboardType="email-address"
            autoComplete="email"
            autoCorrect={false}
            unit={<CodeButton left={left} busy={fetchVerifyCode} onPress={() => void requestCode()} />}
            {...place}
          />
        </Field>
      )}
    </ResetForm>
  );
}
