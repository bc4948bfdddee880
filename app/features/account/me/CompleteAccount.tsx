import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { checkAccount } from '#/services/cloud/accountInfo';
import { isMailAddress, isPhoneNumber, phoneDigits } from '../accountRules';
import { refusalOf } from '../refusals';

const EXISTS = 1021;
const tip = (text: string) => toast.show(text, 3000);

/** A WeChat user who has no account here yet says which one is his, or gets one. */
export default function CompleteAccount() {
  const t = I18n.t;
  useHeader({ title: t('login.bind') });
  const navigation = useNavigation();
  const { cb } = (useRoute().params ?? {}) as { cb?: (account: string) => void };
  const [account, setAccount] = useState('');
  const [asking, setAsking] = useState(false);
  const isIntl = Constant.isIntlVersion();

  const next = async () => {
    if (!account) return tip(t('login.inputTelTip'));
    if (!(isIntl ? isMailAddress : isPhoneNumber)(account)) {
      return tip(t(isIntl ? 'RegisterIntl.rightEmailAdd' : 'NetSend.errorPhone'));
    }
    setAsking(true);
    const reply = await checkAccount(account);
    setAsking(false);
    if (!navigation.isFocused()) return;
    if (reply.code === EXISTS) {
      cb?.(account);
      return navigate('Login', { completeAccount: account });
    }
    if (!reply.success) return tip(refusalOf(reply));
    navigate('Register', { completeAccount: account });
  };

  return (
    <Screen
      foot={
        <Button type="primary" loading={asking} onPress={() => void next()}>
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
        onChangeText={(text) => setAccount(isIntl ? text.trim() : phoneDigits(text))}
        keyboardType={isIntl ? 'email-address' : 'phone-pad'}
        autoCorrect={false}
        selectTextOnFocus
        clear
        returnKeyType="next"
        onSubmitEditing={() => void next()}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { gap: space.s, paddingVertical: space.s },
  tip: { ...type.text, color: Colors.text2 },
});
