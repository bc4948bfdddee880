import dayjs from 'dayjs';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { usePageWidth } from '#/components/pageWidth';
import { Gradient } from '#/components/picture/Gradient';
import { Phrase } from '#/components/screen/Phrase';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { activationText, daysUntil } from '../shared/accountState';
import { sendActivateLink } from '../shared/activation';
import { useAccountState } from '../shared/useAccountState';

type ActivateAccountProps = { visible: boolean; onClose: () => void; navigation?: unknown };

function Step({ number, filled, text }: { number: number; filled?: boolean; text: string }) {
  return (
    <View style={styles.step}>
      <View style={[styles.number, filled && styles.filled]}>
        <Text style={[type.label, { color: filled ? Colors.white : Colors.primary5 }]}>{number}</Text>
      </View>
      <Text style={styles.stepText}>{text}</Text>
    </View>
  );
}

/**
 * A pop-up that explains how to activate the account, and how long it still works without that. It can send the link
 * again.
 */
export default function ActivateAccount({ visible, onClose }: ActivateAccountProps) {
  const t = I18n.t;
  const pageWidth = usePageWidth();
  const login = useAccountState('nimboAuth');
  const fetching = useAccountState('fetching');
  if (!login || login.isActivate) return null;
  const { account = '', continent, expiredTime } = login;
  const days = daysUntil(expiredTime);
  const width = pageWidth - 24;
  return (
    <ModalSheet
      isOpen={visible}
      coverScreen
      backdropOpacity={0.7}
      backdropPressToClose={false}
      backButtonClose={false}
      swipeToClose={false}
      label={t('account.activateAccount')}
      style={[styles.box, { width }]}
    >
      <View style={[styles.head, { height: (width * 31) / 85 }]}>
        <Gradient from="#5B95F5" to={Colors.primary5} />
        <Iconfont name="email" size={96} color="#FFFFFF26" style={styles.picture} />
        <Text role="heading" style={styles.title}>
          {t('account.activateAccount')}
        </Text>
        <Text style={styles.subtitle}>{t('account.only2Steps')}</Text>
        <Press aria-label={t('components.close')} onPress={onClose} style={styles.close}>
          <Iconfont name="guanbi" color={Colors.white} />
        </Press>
      </View>
      <View style={styles.body}>
        <View>
          <Step number={1} filled text={t('account.signInEmail', { account })} />
          <View style={styles.connector} />
          <Step number={2} text={t('account.clickAcitvation')} />
        </View>
        <Text style={type.note}>{t('account.activateTip')}</Text>
        <View style={styles.left}>
          <Text style={styles.state}>
            {days ? (
              <Phrase text="account.dayRemain" params={{ days }} marks={{ days: styles.days }} />
            ) : (
              activationText(expiredTime)
            )}
          </Text>
          {expiredTime ? (
            <Text style={type.note}>{labelled(t('account.expiredAt'), dayjs(expiredTime).format('YYYY-MM-DD'))}</Text>
          ) : null}
        </View>
        <Button
          type="primary"
          loading={fetching}
          onPress={() => void sendActivateLink(account, continent).finally(onClose)}
        >
          {t('RegisterIntl.resendActivateLink')}
        </Button>
        <Button type="text" onPress={onClose}>
          {t('netShare.talkNextTime')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  box: { minHeight: 480, maxWidth: undefined, padding: 0, borderRadius: 5, overflow: 'hidden' },
  head: { justifyContent: 'center', paddingHorizontal: space.xl, gap: space.xs },
  picture: { position: 'absolute', right: 12, bottom: -14 },
  title: { ...type.title, color: Colors.white },
  subtitle: { ...type.text, color: Colors.white },
  close: {
    position: 'absolute',
    top: 4,
    right: 4,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  body: { flexGrow: 1, justifyContent: 'space-between', gap: space.s, padding: space.l, paddingBottom: space.s },
  step: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  number: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.primary5,
    borderRadius: 12,
  },
  filled: { backgroundColor: Colors.primary5 },
  stepText: { ...type.text, flex: 1, minWidth: 0 },
  connector: { width: 1, height: 10, marginLeft: 12, backgroundColor: Colors.line1 },
  left: { alignItems: 'center' },
  state: { ...type.text, textAlign: 'center' },
  days: { ...type.figure, color: Colors.functionOrange },
});
