/*
 * Draws the screen with the signed-in account's coupons, a card for each. The default component
 * sets the title and passes the account to the list, which reads the coupons under a key that
 * starts with `COUPONS_KEY`. A card's buttons run `moveCoupon` through a write that is given the
 * same `COUPONS_KEY`, which ties the change to the list that shows it.
 */
import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getCouponList, type PartnerCoupon } from '../../accounts/partnerCalls';
import { CouponCard } from './CouponCard';
import { COUPONS_KEY } from './couponRules';
import { moveCoupon } from './moveCoupon';

/**
 * A component of its own, because a hook can't be called in the list's `map`, where the number of
 * coupons may change between renders.
 */
function OwnCoupon({ coupon }: { coupon: PartnerCoupon }) {
  // `moveCoupon` resolves to the key of a text, so the text is translated here before it is told.
  const write = useWrite(moveCoupon, [COUPONS_KEY], (successText) => tell('Common.Notice', I18n.t(successText)));
  const { couponCode } = coupon;
  return (
    <CouponCard
      coupon={coupon}
      isBusy={write.isBusy}
      onUse={() => write.run('use', couponCode)}
      onTakeBack={() => write.run('takeBack', couponCode)}
    />
  );
}

function Coupons({ account }: { account: string }) {
  // `getCouponList` takes no account, yet the account belongs in the key: without it, two accounts
  // would share one entry.
  const query = useRead([COUPONS_KEY, account], () => getCouponList());
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading
        query={query}
        failure={I18n.t('Workshop.couponError')}
        isEmpty={({ data }) => !data?.length}
        empty={<Empty icon="youhuiquan" title={I18n.t('Workshop.noCoupons')} text={I18n.t('Workshop.noCouponsNote')} />}
      >
        {({ data = [] }) => data.map((coupon) => <OwnCoupon key={coupon.couponCode} coupon={coupon} />)}
      </Reading>
    </Screen>
  );
}

/** Lists the coupons that the user has won at events, for use with an order. */
export default function CouponList() {
  useHeader({ title: I18n.t('Workshop.couponList') });
  return <SignedIn>{(account) => <Coupons account={account} />}</SignedIn>;
}
