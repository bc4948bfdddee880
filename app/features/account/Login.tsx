import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Link } from '#/components/common/Link';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useInsets } from '#/components/screen/useInsets';
import { hairline, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getAppName, platformName } from '#/platform/phone';
import { LoginPicture } from './LoginPicture';
import { mayUseNetwork } from './mayUseNetwork';
import { useAccountState } from './useAccountState';
import { bindAndLogIn, isWechatUsable, logInWithWechat } from './wechatLogin';

const LONGEST_PASSWORD = 32;

type Params = {
  /** Where the login leads. */
  navMethod?: string;
  /** The registered number to which a WeChat user is to be bound. */
  completeAccount?: string;
};

export default function Login() {
  const t = I18n.t;
  const navigation = useNavigation();
  const { navMethod = '', completeAccount } = (useRoute().params ?? {}) as Params;
  const { top } = useInsets();
  const isIntl = Constant.isIntlVersion();
  const signedIn = useAccountState('account') || undefined;
  const fetching = useAccountState('fetching');
  const accountList = (useAccountState('accountList') ?? []).filter(Boolean);
  const [typed, setTyped] = useState(accountList[0] ?? '');
  const [password, setPassword] = useState('');
  const [isShowAccountList, showAccountList] = useState(false);
  const [isInstallWechat, setInstallWechat] = useState(false);
  const [submitting, setSubmitting] = useState(false);
  // Whoever is signed in can sign in again, or sign out first: his networks are looked after then.
  const fixed = completeAccount ?? (isIntl ? undefined : signedIn);
  const account = fixed ?? typed;

  useHeader({ title: t('login.login'), hidden: true });
  useEffect(() => {
    if (!isIntl) void isWechatUsable().then(setInstallWechat);
  }, [isIntl]);

  const submit = async () => {
    if (fetching || submitting) return;
    setSubmitting(true);
    try {
      if (!(await mayUseNetwork())) return;
      if (completeAccount) return await bindAndLogIn(account, password, navMethod);
      const name = account.trim();
      if (!name || !password) return toast.show(t('login.inputErrorTip'), 3000);
      store.dispatch(appActions.login({ account: name, password: password.slice(0, LONGEST_PASSWORD), navMethod }));
    } finally {
      setSubmitting(false);
    }
  };

  const leave = () => {
    if (completeAccount) navigation.setParams({ completeAccount: undefined } as never);
    else back();
  };

  const choose = (name: string) => {
    setTyped(name);
    showAccountList(false);
  };

  const greeting = completeAccount ? t('login.login') : isIntl ? getAppName() : t('login.hello');
  const invitation = t(completeAccount ? 'login.wechatLoginBind' : isIntl ? 'login.welcomeIntl' : 'login.welcome');
  const offersWechat = !isIntl && !completeAccount && (isInstallWechat || platformName !== 'ios');

  return (
    <Screen style={styles.page}>
      <View style={[styles.picture, { height: 248 + top }]}>
        <LoginPicture />
        {completeAccount || navigation.canGoBack() ? (
          <Press aria-label={t('common.back')} onPress={leave} style={[styles.back, { top }]}>
            <Iconfont name="zuoxiang" size={28} color={Colors.text0} />
          </Press>
        ) : null}
      </View>
      <View style={styles.words}>
        <Text role="heading" style={styles.greeting}>
          {greeting}
        </Text>
        <Text style={styles.invitation}>{invitation}</Text>
      </View>
      <Card style={styles.card}>
        <Input
          icon={isIntl ? 'email' : 'shouji2'}
          placeholder={t(isIntl ? 'login.inputEmail' : 'login.inputPhone')}
          value={account}
          editable={!fixed}
          onChangeText={setTyped}
          keyboardType={isIntl ? 'email-address' : 'default'}
          autoComplete="username"
          autoCorrect={false}
          returnKeyType="next"
          selectTextOnFocus
          clear
          unit={
            accountList.length > 1 && !fixed ? (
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
        />
        {isShowAccountList && accountList.length ? (
          <View style={styles.history}>
            <Text style={type.note}>{t('login.loginedAccountLabel')}</Text>
            <View style={styles.names}>
              {accountList.map((name) => (
                <Press key={name} onPress={() => choose(name)} style={[styles.name, !isIntl && styles.third]}>
                  <Text numberOfLines={1} style={type.text}>
                    {name}
                  </Text>
                </Press>
              ))}
            </View>
          </View>
        ) : null}
        <Input
          icon="lock"
          placeholder={t('login.ipnutPwd')}
          value={password}
          onChangeText={(text) => setPassword(text.trim())}
          secureTextEntry
          clear={!isIntl}
          autoComplete="current-password"
          autoCorrect={false}
          returnKeyType="done"
          onSubmitEditing={isIntl ? undefined : submit}
        />
        <Button type="primary" loading={fetching || submitting} onPress={submit} style={styles.button}>
          {t('login.login')}
        </Button>
        {completeAccount ? null : (
          <View style={styles.links}>
            <Link to={isIntl ? 'ResetPwdEn' : 'ResetPwd'}>{t('login.forgetPwd')}</Link>
            <Link to={isIntl ? 'RegisterEn' : 'Register'} textStyle={styles.strong}>
              {t('login.register')}
            </Link>
          </View>
        )}
      </Card>
      {offersWechat ? (
        <View style={styles.others}>
          <View style={styles.divider}>
            <View style={styles.line} />
            <Text style={type.note}>{t('login.otherLogin')}</Text>
            <View style={styles.line} />
          </View>
          <Press
            aria-label={t('login.wechatLogin')}
            onPress={() => logInWithWechat(isInstallWechat, choose)}
            style={styles.wechat}
          >
            <Iconfont name="wechat" size={26} color={Colors.success5} />
          </Press>
        </View>
      ) : null}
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

const styles = StyleSheet.create({
  page: { padding: 0, paddingTop: 0, gap: 0 },
  picture: { width: '100%', overflow: 'hidden' },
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
  invitation: { ...type.text, color: Colors.text2, textAlign: 'center' },
  card: { marginHorizontal: space.l },
  history: { gap: space.s },
  names: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  name: {
    minHeight: 36,
    maxWidth: '100%',
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  third: { minWidth: '31%', alignItems: 'center' },
  button: { marginTop: space.xs },
  links: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: space.xs },
  strong: { fontWeight: '600' },
  others: { alignItems: 'center', gap: space.l, paddingTop: space.xl },
  divider: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    alignSelf: 'stretch',
    marginHorizontal: space.xxl,
  },
  line: { ...hairline, flex: 1, borderColor: Colors.line1 },
  wechat: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: Colors.success10,
  },
  terms: { flexGrow: 1, alignItems: 'center', justifyContent: 'flex-end', padding: space.l },
  quiet: { color: Colors.text2 },
});
