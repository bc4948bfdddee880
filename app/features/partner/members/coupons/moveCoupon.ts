import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { getCouponList, handInCoupon, type PartnerCoupon, takeCouponBack } from '../../accounts/partnerCalls';

/** What each way does, what it says then, and how a coupon looks afterwards. */
const ways = {
  use: {
    send: handInCoupon,
    done: 'Workshop.useCouponSuccess',
    failed: 'Workshop.useCouponError',
    isDone: ({ state }: PartnerCoupon) => state === 1 || state === 2,
  },
  takeBack: {
    send: takeCouponBack,
    done: 'Workshop.cancelCouponSuccess',
    failed: 'Workshop.cancelCouponError',
    isDone: ({ state }: PartnerCoupon) => state === 0 || state === 3,
  },
};

/** Hands a coupon in or takes it back, and gives the key of the good news. */
export const moveCoupon = async (way: keyof typeof ways, couponCode: string): Promise<string> => {
  const { send, done, failed, isDone } = ways[way];
  const { success, code, msg } = await send(couponCode);
  if (success) return done;
  // Without an answer it may have been done all the same.
  if (code === undefined) {
    const { data = [] } = await getCouponList();
    if (data.some((one) => one.couponCode === couponCode && isDone(one))) return done;
  }
  throw new Error(sentences(I18n.t(failed), msg));
};
