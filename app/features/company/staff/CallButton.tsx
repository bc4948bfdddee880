/*
 * Shows a round button that hands a phone number to the device's dialler through a `tel:` link, or
 * a short message if that can't be done.
 */
import { StyleSheet } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';

type Props = { name: string; phone: string; onCall?: () => void };

/** Opens the dialler with somebody's number. */
export function CallButton({ name, phone, onCall }: Props) {
  const t = I18n.t;
  const call = () => {
    // Runs before the number is checked, so the caller hears of each press, even one without a
    // number to dial.
    onCall?.();
    if (!phone) return toast.showCenterTips(t('staffCompany.noContactPhone'), 3000);
    openLink(`tel:${phone}`).catch(() => toast.showCenterTips(t('staffCompany.noDialler')));
  };
  // Without a name, the number itself serves as the spoken label.
  return (
    <Press aria-label={t('staffCompany.call', { name: name || phone })} onPress={call} style={styles.call}>
      <Iconfont name="dadianhua" color={Colors.primary5} />
    </Press>
  );
}

const styles = StyleSheet.create({
  call: {
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: size.touch / 2,
    backgroundColor: Colors.primary1,
  },
});
