import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { radius, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { bindAndLogIn } from '../signIn/wechatLogin';
import { freshCredentials } from './freshCredentials';
import { openLogin } from './session';
import { useAccountState } from './useAccountState';

type Props = {
  icon: string;
  title: string;
  lines: (account: string) => string[];
  button: string;
  /** A second button below the main one. */
  other?: { text: string; onPress: () => void };
};

/**
 * Tells the user that his registration or new password has worked. A button signs him in without asking for the
 * password again. If he came from a login with WeChat, it also links WeChat to the account.
 */
export function DonePage({ icon, title, lines, button, other }: Props) {
  const fetching = useAccountState('fetching');
  const [credentials] = useState(freshCredentials.read);
  useEffect(() => freshCredentials.forget, []);

  const signIn = useWrite(async () => {
    if (!credentials) return openLogin();
    const { account, password, isBinding } = credentials;
    if (isBinding) return bindAndLogIn(account, password);
    store.dispatch(appActions.login({ account, password }));
  }, []);

  return (
    <Screen style={styles.page}>
      <View style={styles.outer}>
        <View style={styles.inner}>
          <Iconfont name={icon} size={56} color={Colors.success5} />
        </View>
      </View>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      {lines(credentials?.account ?? '').map((line) => (
        <Text key={line} style={styles.line}>
          {line}
        </Text>
      ))}
      <Button type="primary" loading={fetching || signIn.isBusy} onPress={() => signIn.run()} style={styles.button}>
        {button}
      </Button>
      {other ? (
        <Button type="text" onPress={other.onPress} style={styles.other}>
          {other.text}
        </Button>
      ) : null}
    </Screen>
  );
}

const disc = { alignItems: 'center', justifyContent: 'center', borderRadius: radius.full } as const;

const styles = StyleSheet.create({
  page: { alignItems: 'center', paddingTop: 88, paddingHorizontal: space.xl },
  outer: { ...disc, width: 144, height: 144, backgroundColor: `${Colors.success10}99`, marginBottom: space.m },
  inner: { ...disc, width: 100, height: 100, backgroundColor: '#CDECD9' },
  title: { ...type.title, textAlign: 'center' },
  line: { ...type.text, color: Colors.text2, textAlign: 'center', maxWidth: 300 },
  button: { alignSelf: 'stretch', marginTop: space.xl },
  other: { alignSelf: 'stretch' },
});
