import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Link } from '#/components/kit/Link';
import { Input } from '#/components/screen/Input';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { accountName, bindAndLogIn, mayUseNetwork, useAccountState, useFieldOrder } from '#/features/account';
import type { FormProps } from './formProps';

const MAX_PASSWORD_LENGTH = 32;

type Props = FormProps & { completeAccount?: string; navMethod: string; onCode: () => void };

/**
 * Signs in with phone number and password. With `completeAccount`, signs in to that account and binds the WeChat user
 * to it. `onCode` shows the form for a code instead.
 */
export function ByPassword({ phone, setPhone, withConsent, completeAccount, navMethod, onCode }: Props) {
  const t = I18n.t;
  const [password, setPassword] = useState('');
  const fetching = useAccountState('fetching');
  const login = useWrite(async () => {
    if (!(await mayUseNetwork())) return;
    const account = accountName(completeAccount ?? phone);
    if (completeAccount) return bindAndLogIn(account, password, navMethod);
    store.dispatch(appActions.login({ account, password: password.slice(0, MAX_PASSWORD_LENGTH), navMethod }));
  }, []);
  const submit = () => {
    if (fetching) return;
    if (!(completeAccount ?? phone).trim() || !password) return toast.showCenterTips(t('login.inputErrorTip'));
    withConsent(login.run);
  };
  const field = useFieldOrder(2, submit);
  return (
    <>
      <Input
        icon="shouji2"
        placeholder={t('login.inputPhone')}
        value={completeAccount ?? phone}
        editable={!completeAccount}
        onChangeText={setPhone}
        autoComplete="username"
        autoCorrect={false}
        {...field(0)}
      />
      <Input
        icon="lock"
        placeholder={t('login.ipnutPwd')}
        value={password}
        onChangeText={(text) => setPassword(text.trim())}
        secureTextEntry
        autoComplete="current-password"
        {...field(1)}
      />
      <View style={styles.links}>
        <Link to="ResetPwd" params={{ account: phone, isBinding: !!completeAccount }}>
          {t('homeLogin.noPass')}
        </Link>
        {completeAccount ? null : <Link to="HomeRegister">{t('login.register')}</Link>}
      </View>
      <Button type="primary" loading={fetching || login.isBusy} onPress={submit}>
        {t('login.login')}
      </Button>
      {completeAccount ? null : (
        <Button type="text" onPress={onCode}>
          {t('homeLogin.codeLoginTitle')}
        </Button>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  links: { flexDirection: 'row', justifyContent: 'space-between', gap: space.m, paddingHorizontal: space.xs },
});
