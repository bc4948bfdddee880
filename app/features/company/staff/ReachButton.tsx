/*
 * Provides two round icon buttons, one to call somebody and one to write a mail. Both build a link
 * for openLink and share ReachButton for their looks. A link that can't be opened ends in a short
 * message instead of an unhandled rejection.
 */
import { StyleSheet } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';

type Props = { icon: IconName; label: string; onPress: () => void };

const ReachButton = ({ icon, label, onPress }: Props) => (
  <Press aria-label={label} onPress={onPress} style={styles.button}>
    <Iconfont name={icon} color={Colors.primary5} />
  </Press>
);

type CallProps = { name: string; phone: string; onCall?: () => void };

export function CallButton({ name, phone, onCall }: CallProps) {
  const t = I18n.t;
  const call = () => {
    // Comes before the check of the number, so a press counts even if there is nothing to dial.
    onCall?.();
    if (!phone) return toast.showCenterTips(t('staffCompany.noContactPhone'), 3000);
    openLink(`tel:${phone}`).catch(() => toast.showCenterTips(t('staffCompany.noDialler')));
  };
  return <ReachButton icon="dadianhua" label={t('staffCompany.call', { name: name || phone })} onPress={call} />;
}

export function MailButton({ address }: { address: string }) {
  const t = I18n.t;
  // Encoding keeps a "?" or "&" in the address from starting the link's own fields. It also turns
  // "@" into %40, which is put back, while a "+" stays %2B.
  const write = () =>
    openLink(`mailto:${encodeURIComponent(address).replace('%40', '@')}`).catch(() =>
      toast.showCenterTips(t('Partner.noMail'), 3000),
    );
  return <ReachButton icon="email" label={t('Partner.writeMail', { account: address })} onPress={write} />;
}

const styles = StyleSheet.create({
  button: {
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: size.touch / 2,
    backgroundColor: Colors.primary1,
  },
});
