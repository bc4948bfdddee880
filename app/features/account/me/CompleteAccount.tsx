import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { navigate, navigateByName, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { checkAccount } from '#/services/cloud/accountInfo';
import { isMailAddress, isPhoneNumber, phoneDigits, usesMail } from '../shared/accountRules';
import { demandDone } from '../shared/refusals';

const EXISTS = 1021;

/**
 * Asks a user who signs in with WeChat for his phone number or mail address. If there is an account with it, leads to
 * the login, which links WeChat to that account, otherwise to the registration.
 */
export default function CompleteAccount({ route }: ScreenProps<'CompleteAccount'>) {
  const t = I18n.t;
  useHeader({ title: t('login.bind') });
  const [account, setAccount] = useState('');
  const isIntl = usesMail();

  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    async () => {
      if (!account) throw new Error(t('login.inputTelTip'));
      if (!(isIntl ? isMailAddress : isPhoneNumber)(account)) {
        throw new Error(t(isIntl ? 'RegisterIntl.rightEmailAdd' : 'NetSend.errorPhone'));
      }
      const reply = await checkAccount(account);
      const hasAccount = reply.code === EXISTS;
      if (!hasAccount) demandDone(reply);
      return hasAccount;
    },
    [],
    (hasAccount) => {
      // The login that has opened this page fills it in there.
      if (hasAccount) route.params?.cb?.(account);
      if (!hasAccount) return navigate('Register', { completeAccount: account });
      navigateByName(Constant.isHomeApp() ? 'HomeLogin' : 'Login', { completeAccount: account });
    },
    { setFault },
  );
  const next = () => run();

  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} onPress={next}>
          {t('login.nextTip')}
        </Button>
      }
    >
      <View style={styles.head}>
        <Text role="heading" style={type.figure}>
          {t('login.bindTel')}
        </Text>
        <Text style={styles.tip}>{t('login.bindTelTip')}</Text>
      </View>
      <Input
        icon={isIntl ? 'email' : 'shouji2'}
        placeholder={t(isIntl ? 'login.inputEmail' : 'login.inputPhone')}
        value={account}
        editable={!isBusy}
        onChangeText={(text) => {
          setAccount(isIntl ? text.trim() : phoneDigits(text));
          setFault(undefined);
        }}
        keyboardType={isIntl ? 'email-address' : 'phone-pad'}
        autoCorrect={false}
        selectTextOnFocus
        clear
        returnKeyType="next"
        onSubmitEditing={next}
      />
      {fault ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.s, paddingVertical: space.s },
  tip: { ...type.text, color: Colors.text2 },
});
