import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Input } from '#/components/screen/Input';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import {
  CodeButton,
  isPhoneNumber,
  mayUseNetwork,
  phoneDigits,
  useAccountState,
  useFieldOrder,
} from '#/features/account';
import { sendCodeLoinMsg } from '#/services/cloud/accountInfo';
import type { FormProps } from './formProps';

/** Signs in with a phone number and the code that is sent to it. `onPassword` shows the form for a password instead. */
export function ByCode({ phone, setPhone, withConsent, onPassword }: FormProps & { onPassword: () => void }) {
  const t = I18n.t;
  const [captcha, setCaptcha] = useState('');
  const fetching = useAccountState('fetching');
  const countdown = useCountdown();
  const requestCode = useWrite(async () => {
    if (!(await mayUseNetwork())) return;
    if (!isPhoneNumber(phone)) return tell('common.notice', t('register.phoneNumError'));
    if (!(await sendCodeLoinMsg(phone)).success) return toast.showCenterTips(t('homeLogin.sendFail'));
    countdown.start();
    // Goes on to the field for the code.
    field.focus(1);
  }, []);
  const submit = () => {
    if (fetching) return;
    if (!phone || !captcha) return toast.showCenterTips(t('homeLogin.AccountAndPasswordNoDesc'));
    withConsent(async () => {
      if (!(await mayUseNetwork())) return;
      store.dispatch(appActions.codeLogin({ appName: Urls.ovraOneKeyAppName, account: phone, captcha }));
    });
  };
  const field = useFieldOrder(2, submit);
  return (
    <>
      <Input
        icon="shouji2"
        placeholder={t('login.inputPhone')}
        value={phone}
        onChangeText={(text) => setPhone(phoneDigits(text))}
        keyboardType="phone-pad"
        autoComplete="tel"
        unit={
          <CodeButton secondsLeft={countdown.secondsLeft} busy={requestCode.isBusy} onPress={() => requestCode.run()} />
        }
        {...field(0)}
      />
      <Input
        icon="lock"
        placeholder={t('homeLogin.codeLoginToast')}
        value={captcha}
        onChangeText={(text) => setCaptcha(text.trim())}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        {...field(1)}
      />
      <Button type="primary" loading={fetching} onPress={submit}>
        {t('login.login')}
      </Button>
      <Button type="text" onPress={onPassword}>
        {t('homeLogin.passLogin')}
      </Button>
    </>
  );
}
