import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { ask } from '#/components/overlay/ask';
import { Screen } from '#/components/screen/Screen';
import { useInsets } from '#/components/screen/useInsets';
import { size, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { back, type Routes, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isWechatUsable, logInWithWechat, PasswordsKept, useAccountState, WechatWay } from '#/features/account';
import { ByCode } from './ByCode';
import { ByPassword } from './ByPassword';
import { PrivacyConsent } from './PrivacyConsent';

/**
 * Lets a home owner sign in with a code that is sent to his phone, with his password or with WeChat, once he has agreed
 * to the privacy statement. The code also creates an account for a new user. If he has already chosen WeChat on the
 * page of his phone's carrier, WeChat opens at once. With `completeAccount`, he can only enter that account's password,
 * which also connects the account with his WeChat.
 */
export default function HomeLogin({ route }: ScreenProps<'HomeLogin' | 'Login'>) {
  const t = I18n.t;
  const navigation = useNavigation();
  const { top } = useInsets();
  const params: Routes['HomeLogin'] = route.params;
  const { loginBtn, completeAccount, navMethod = '' } = params ?? {};
  useHeader({ title: t('login.login'), hidden: true });
  const [phone, setPhone] = useState(useAccountState('account') || '');
  const [prefersCode, setPrefersCode] = useState(true);
  // Binding a WeChat user needs the account's password.
  const isByCode = prefersCode && !completeAccount;
  const [isAgreed, setAgreed] = useState(false);

  /** Runs `signIn` if the user has agreed to the privacy statement. Otherwise asks him to agree, and then runs it. */
  const withConsent = (signIn: () => void) => {
    if (isAgreed) return signIn();
    const agree = () => {
      setAgreed(true);
      signIn();
    };
    ask({
      title: t('homeLogin.agreeTitle'),
      message: t('homeLogin.agreeText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('homeLogin.agree'), onPress: agree },
      ],
    });
  };

  const wechatLogin = useWrite(async () => {
    const isStillWaiting = () => navigation.isFocused() && !store.getState().app.fetching;
    const showPasswordForm = (phoneNumber: string) => {
      setPhone(phoneNumber);
      setPrefersCode(false);
    };
    await logInWithWechat(await isWechatUsable(), showPasswordForm, isStillWaiting, navMethod);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => {
    // The number of the button that the user has pressed on the carrier's page.
    const hasChosenWechat = loginBtn === 0;
    trackEvent(eventRecords.evClickLoginType, { type: hasChosenWechat ? 'wechat' : 'phone' });
    if (hasChosenWechat) wechatLogin.run();
  }, []);

  const form = { phone, setPhone, withConsent };
  return (
    <Screen style={{ ...styles.page, paddingTop: top }}>
      <Press aria-label={t('common.back')} onPress={() => back(route)} style={styles.close}>
        <Iconfont name="close" color={Colors.text0} />
      </Press>
      <View style={styles.words}>
        <Text role="heading" style={type.figure}>
          {t(isByCode ? 'homeLogin.codeLoginTitle' : 'homeLogin.passLogin')}
        </Text>
        <Text style={styles.tip}>{t(isByCode ? 'homeLogin.loginTitle' : 'homeLogin.passTitle')}</Text>
      </View>
      {isByCode ? (
        <ByCode {...form} onPassword={() => setPrefersCode(false)} />
      ) : (
        <ByPassword {...form} {...{ completeAccount, navMethod }} onCode={() => setPrefersCode(true)} />
      )}
      <PasswordsKept />
      <PrivacyConsent checked={isAgreed} onChange={setAgreed} />
      {completeAccount ? null : (
        <WechatWay isBusy={wechatLogin.isBusy} onPress={() => withConsent(wechatLogin.run)} style={styles.others} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.xl, gap: space.l, backgroundColor: Colors.bg3 },
  close: { width: size.touch, height: size.header, justifyContent: 'center' },
  words: { gap: space.s, paddingBottom: space.s },
  tip: { ...type.text, color: Colors.text2 },
  others: { flexGrow: 1, justifyContent: 'flex-end' },
});
