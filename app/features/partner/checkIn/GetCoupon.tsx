import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { getTargetRouteByName } from '#/core/helpers/goBack';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { CouponCard } from '../members/coupons/CouponCard';
import CouponList from '../members/coupons/CouponList';
import { useClosing } from './useClosing';

type Route = ScreenProps<'GetCoupon'>['route'];

/** Shows the coupon that the user has won by checking in to an event, and leads to all his coupons. */
function WonCoupon({ route, params }: { route: Route; params: NonNullable<Route['params']> }) {
  const t = I18n.t;
  const { coupon, workshopCode, refresh, fetchCouponCount } = params;
  // Skip the page below: it would only say again that the visitor is checked in.
  const leave = () => back(getTargetRouteByName('Schedule') ?? route);
  const openCoupons = () => {
    leave();
    navigate('CouponList');
  };
  useHeader({ title: t('Workshop.couponWon'), onBack: leave });
  useBackButton(leave);
  useClosing(() => {
    refresh?.(workshopCode);
    fetchCouponCount?.();
  });
  return (
    <Screen
      foot={[
        <Button key="all" onPress={openCoupons}>
          {t('Workshop.couponList')}
        </Button>,
        <Button key="done" type="primary" onPress={leave}>
          {t('Partner.done')}
        </Button>,
      ]}
    >
      <Card>
        <View style={styles.words}>
          <IconTile name="youhuiquan" tone="success" size={72} round />
          <Text role="heading" style={styles.title}>
            {t('Workshop.checkSucceeded')}
          </Text>
          <Text style={styles.text}>{t('Workshop.couponWonNote')}</Text>
        </View>
      </Card>
      <CouponCard coupon={coupon} />
    </Screen>
  );
}

/** Shows the coupon that a visitor has won by checking in. */
export default function GetCoupon({ route }: ScreenProps<'GetCoupon'>) {
  const { params } = route;
  return params?.coupon ? <WonCoupon route={route} params={params} /> : <CouponList />;
}

const styles = StyleSheet.create({
  words: { alignItems: 'center', gap: space.s, paddingVertical: space.m },
  title: { ...type.title, textAlign: 'center' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
