import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { getCouponList, handInCoupon, type PartnerCoupon, takeCouponBack } from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';

/** `successText` and `failureText` are keys of texts. `isDone` checks the coupon afterwards. */
const ways = {
  use: {
    send: handInCoupon,
    successText: 'Workshop.useCouponSuccess',
    failureText: 'Workshop.useCouponError',
    isDone: ({ state }: PartnerCoupon) => state === 1 || state === 2,
  },
  takeBack: {
    send: takeCouponBack,
    successText: 'Workshop.cancelCouponSuccess',
    failureText: 'Workshop.cancelCouponError',
    isDone: ({ state }: PartnerCoupon) => state === 0 || state === 3,
  },
};

/** Hands a coupon in or takes it back, and returns the key of the text that says so. */
export const moveCoupon = async (way: keyof typeof ways, couponCode: string): Promise<string> => {
  const { send, successText, failureText, isDone } = ways[way];
  const isMoved = async () => {
    const { data = [] } = await ensureSuccess(getCouponList());
    return data.some((coupon) => coupon.couponCode === couponCode && isDone(coupon));
  };
  await failsWith(
    failureText,
    makeChange(() => ensureSuccess(send(couponCode)), isMoved),
  );
  return successText;
};
