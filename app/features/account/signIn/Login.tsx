import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Link } from '#/components/kit/Link';
import { Press } from '#/components/kit/Press';
import { useIsTyping } from '#/components/screen/AboveKeyboard';
import { Card } from '#/components/screen/Card';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useInsets } from '#/components/screen/useInsets';
import { size, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { waitForDrawing } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps, setParams } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { addBackListener, getAppName, platformName } from '#/platform/phone';
import { accountName, usesMail } from '../shared/accountRules';
import { mayUseNetwork } from '../shared/mayUseNetwork';
import { useAccountState } from '../shared/useAccountState';
import { useFieldOrder } from '../shared/useFieldOrder';
import { AccountHistory } from './AccountHistory';
import { LoginPicture } from './LoginPicture';
import { PasswordsKept } from './PasswordsKept';
import { WechatWay } from './WechatWay';
import { bindAndLogIn, isWechatUsable, logInWithWechat } from './wechatLogin';

const MAX_PASSWORD_LENGTH = 32;

/** Returns the heading and the line below it. `isBinding`: a WeChat user is to be bound to an account. */
const welcomeTexts = (isBinding: boolean, isIntl: boolean) => {
  const t = I18n.t;
  if (isBinding) return [t('login.login'), t('login.wechatLoginBind')];
  return isIntl ? [getAppName(), t('login.welcomeIntl')] : [t('login.hello'), t('login.welcome')];
};

/**
 * Signs an installer in with a phone number or mail address and a password, or with WeChat. Proposes the accounts that
 * were used on this phone before. With `completeAccount`, binds a WeChat user to that account. `navMethod`: what opens
 * after the login.
 */
export default function Login({ route }: ScreenProps<'Login'>) {
  const t = I18n.t;
  const navigation = useNavigation();
  const { navMethod = '', completeAccount } = route.params ?? {};
  const { top } = useInsets();
  const isIntl = usesMail();
  const signedInAccount = useAccountState('account') || undefined;
  const accountList = (useAccountState('accountList') ?? []).filter(Boolean);
  const [typedAccount, setTypedAccount] = useState(accountList[0] ?? '');
  const [password, setPassword] = useState('');
  const [isShowAccountList, showAccountList] = useState(false);
  const [isInstallWechat, setInstallWechat] = useState(false);
  // A signed-in user can sign in again, but not as another user: signing out first takes care of his networks.
  const fixedAccount = completeAccount ?? (isIntl ? undefined : signedInAccount);
  const account = fixedAccount ?? typedAccount;

  useHeader({ title: t('login.login'), hidden: true });
  useEffect(() => {
    if (!isIntl) void isWechatUsable().then(setInstallWechat);
  }, [isIntl]);

  const logIn = async () => {
    if (!(await mayUseNetwork())) return;
    if (completeAccount) return bindAndLogIn(account, password, navMethod);
    const name = accountName(account);
    if (!name || !password) return toast.showCenterTips(t('login.inputErrorTip'), 3000);
    // The button shows first that it is at work.
    await waitForDrawing();
    store.dispatch(appActions.login({ account: name, password: password.slice(0, MAX_PASSWORD_LENGTH), navMethod }));
  };

  const loginButton = useRef<{ press: () => void }>(null);
  // The international form is sent only with its button.
  const field = useFieldOrder(2, isIntl ? undefined : () => loginButton.current?.press());

  /** Leads from a WeChat user's binding to the usual login, and from there to the screen below. */
  const goBack = useCallback(() => {
    if (completeAccount) setParams(route, { completeAccount: undefined });
    else back();
    return true;
  }, [completeAccount, route]);
  // The phone's back button does the same, even if no screen lies below.
  useFocusEffect(
    useCallback(() => {
      const listener = completeAccount ? addBackListener(goBack) : undefined;
      return () => listener?.remove();
    }, [completeAccount, goBack]),
  );

  const chooseAccount = (name: string) => {
    setTypedAccount(name);
    showAccountList(false);
  };

  const wechat = useWrite(() => {
    const isStillWaiting = () => navigation.isFocused() && !store.getState().app.fetching;
    return logInWithWechat(isInstallWechat, chooseAccount, isStillWaiting, navMethod);
  }, []);

  const [greeting, invitation] = welcomeTexts(!!completeAccount, isIntl);
  const offersWechat = !isIntl && !completeAccount && (isInstallWechat || platformName !== 'ios');

  const register = (
    <Link to={isIntl ? 'RegisterEn' : 'Register'} textStyle={styles.strong}>
      {t('login.register')}
    </Link>
  );

  return (
    <Screen style={styles.page}>
      <View style={[styles.picture, { height: usePictureHeight() + top }]}>
        <LoginPicture />
        {completeAccount || navigation.canGoBack() ? (
          <Press aria-label={t('common.back')} onPress={goBack} style={[styles.back, { top }]}>
            <Iconfont name="zuoxiang" size={28} color={Colors.text0} />
          </Press>
        ) : null}
      </View>
      <View style={styles.words}>
        <Text role="heading" style={styles.greeting}>
          {greeting}
        </Text>
        <View style={styles.invitation}>
          <Text style={styles.invitationText}>{invitation}</Text>
          {isIntl || completeAccount ? null : register}
        </View>
      </View>
      <Card style={styles.card}>
        <Input
          icon={isIntl ? 'email' : 'shouji2'}
          placeholder={t(isIntl ? 'login.inputEmail' : 'login.inputPhone')}
          value={account}
          editable={!fixedAccount}
          onChangeText={setTypedAccount}
          keyboardType={isIntl ? 'email-address' : 'default'}
          autoComplete="username"
          autoCorrect={false}
          selectTextOnFocus
          clear
          unit={
            isIntl && accountList.length > 1 ? (
              <Press
                reach={12}
                aria-label={t('login.loginedAccountLabel')}
                aria-expanded={isShowAccountList}
                onPress={() => showAccountList(!isShowAccountList)}
              >
                <Iconfont name={isShowAccountList ? 'chevron-up' : 'chevron-down'} size={22} color={Colors.text3} />
              </Press>
            ) : null
          }
          {...field(0)}
        />
        {isShowAccountList ? <AccountHistory names={accountList} onChoose={chooseAccount} /> : null}
        <Input
          icon="lock"
          placeholder={t('login.ipnutPwd')}
          value={password}
          onChangeText={(text) => setPassword(text.trim())}
          secureTextEntry
          clear={!isIntl}
          autoComplete="current-password"
          autoCorrect={false}
          {...field(1)}
        />
        {isIntl && completeAccount ? null : (
          <View style={styles.links}>
            <Link
              to={isIntl ? 'ResetPwdEn' : 'ResetPwd'}
              params={{ account: account.trim(), isBinding: !!completeAccount }}
            >
              {t('login.forgetPwd')}
            </Link>
            {isIntl ? register : null}
          </View>
        )}
        <LoginButton ref={loginButton} logIn={logIn} />
        <PasswordsKept />
        {!isIntl && !fixedAccount && accountList.length > 1 ? (
          <AccountHistory names={accountList} inThrees onChoose={chooseAccount} />
        ) : null}
      </Card>
      {offersWechat ? <OtherWay isBusy={wechat.isBusy} onPress={() => wechat.run()} /> : null}
      {isIntl ? (
        <View style={styles.terms}>
          <Link to="RegisterXy" textStyle={styles.quiet}>
            {t('register.term')}
          </Link>
        </View>
      ) : null}
    </Screen>
  );
}

type LoginButtonProps = { ref: Ref<{ press: () => void }>; logIn: () => Promise<unknown> };

/** The button that signs in. It alone is drawn again while the cloud is asked, so that a slow phone shows that at once. */
function LoginButton({ ref, logIn }: LoginButtonProps) {
  const fetching = useAccountState('fetching');
  const login = useWrite(logIn, []);
  const press = () => {
    if (!fetching) login.run();
  };
  useImperativeHandle(ref, () => ({ press }));
  return (
    <Button type="primary" loading={fetching || login.isBusy} onPress={press} style={styles.button}>
      {I18n.t('login.login')}
    </Button>
  );
}

/** The button to sign in with WeChat, which can't be pressed while the user signs in with his password. */
const OtherWay = (props: { isBusy: boolean; onPress: () => void }) => (
  <WechatWay {...props} disabled={useAccountState('fetching')} style={styles.others} />
);

/** The picture gets smaller in a low window or above the phone's keyboard. */
const usePictureHeight = () => {
  const { height } = useWindowDimensions();
  return useIsTyping() ? 88 : Math.min(248, Math.max(88, height * 0.3));
};

const styles = StyleSheet.create({
  page: { padding: 0, paddingTop: 0, gap: 0 },
  picture: { width: '100%' },
  back: {
    position: 'absolute',
    left: 0,
    width: 52,
    height: size.header,
    alignItems: 'center',
    justifyContent: 'center',
  },
  words: { alignItems: 'center', gap: space.xs, paddingHorizontal: space.xl, paddingBottom: space.xl },
  greeting: { ...type.figure, textAlign: 'center' },
  invitation: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: space.s },
  invitationText: { ...type.text, color: Colors.text2, textAlign: 'center' },
  card: { marginHorizontal: space.l },
  button: { marginTop: space.xs },
  links: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: space.xs },
  strong: { fontWeight: '600' },
  others: { paddingHorizontal: space.xxl },
  terms: { flexGrow: 1, alignItems: 'center', justifyContent: 'flex-end', padding: space.l },
  quiet: { color: Colors.text2 },
});
