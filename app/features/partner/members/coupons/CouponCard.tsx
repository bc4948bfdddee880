import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, shadow, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { PartnerCoupon } from '../../accounts/partnerCalls';
import { faceOf, markOf, shownCode } from './couponRules';

type Props = {
  coupon: PartnerCoupon;
  isBusy?: boolean;
  onUse?: () => void;
  onTakeBack?: () => void;
};

/**
 * Shows a voucher: what it is worth, its code, and whether it is new or expires soon. A button uses it or, while it is
 * being checked, takes it back.
 */
export function CouponCard({ coupon, isBusy, onUse, onTakeBack }: Props) {
  const t = I18n.t;
  const zone = useSelector(({ app }: StoreState) => app.nimboAuth?.timeZone);
  const { couponCode, amount, currencyUnit, expiredTime } = coupon;
  // `act`: what the user can do with the voucher; `stamp`: that it is used or has expired.
  const { act, stamp } = faceOf(coupon);
  const tone = act ? 'primary' : 'neutral';
  /** The picture for a voucher that is new or expires soon. */
  const mark = markOf(coupon, Date.now());
  return (
    <View style={styles.card}>
      <View style={[styles.worth, { backgroundColor: tones[tone].ground }]}>
        {mark ? (
          <View style={styles.mark}>
            <Picture source={getImage(t(mark))} style={styles.picture} />
            <Text style={styles.news}>{t(mark.endsWith('new') ? 'Workshop.newCoupon' : 'Workshop.endsSoon')}</Text>
          </View>
        ) : null}
        <Text style={type.note}>{t('Workshop.voucher')}</Text>
        <Text style={[styles.amount, { color: tones[tone].text }]}>
          {currencyUnit}
          {amount}
        </Text>
      </View>
      <View style={styles.rest}>
        <View style={styles.lines}>
          <Text style={type.note}>{t('Workshop.verification')}</Text>
          <Text style={type.label}>{shownCode(couponCode)}</Text>
          <Text style={type.note}>
            {labelled(t('Workshop.expirationDate'), formatTimezoneTime(expiredTime, zone ?? '', 'String'))}
          </Text>
        </View>
        {act === 'use' && onUse ? (
          <Button type="primary" size="small" loading={isBusy} onPress={onUse} style={styles.act}>
            {t('Workshop.toUse')}
          </Button>
        ) : null}
        {act === 'takeBack' ? (
          <View style={styles.waits}>
            <StatusBadge text={t('Workshop.inVerify')} tone="warning" />
            {onTakeBack ? (
              <Button size="small" loading={isBusy} onPress={onTakeBack}>
                {t('Workshop.cancelVerify')}
              </Button>
            ) : null}
          </View>
        ) : null}
        {stamp ? <StatusBadge text={t(stamp)} style={styles.act} /> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    borderRadius: radius.card,
    overflow: 'hidden',
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  worth: { width: '36%', alignItems: 'center', justifyContent: 'center', padding: space.m, gap: space.xs },
  amount: { ...type.title, textAlign: 'center' },
  mark: { alignItems: 'center' },
  picture: { width: 64 },
  news: { ...type.note, fontWeight: '600', textAlign: 'center' },
  rest: { flex: 1, padding: space.m, gap: space.m },
  lines: { gap: 2 },
  act: { alignSelf: 'flex-start' },
  waits: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: space.s,
  },
});
