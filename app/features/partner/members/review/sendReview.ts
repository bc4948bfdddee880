import type { UploadPicture } from '#/components/media/ImageUploader';
import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import {
  certifyPartner,
  getCouponList,
  type PartnerCoupon,
  type PartnerReview,
  type PartnerRoleInfo,
  settleCoupon,
} from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';
import { type Focus, toFields } from '../focus';
import { pictureData } from '../pictureData';
import { type RegisteredPartner, readPartners, WAITS_FOR_REVIEW } from './registeredPartners';

/** Returns the coupons that the partner has handed in. */
export const readOpenCoupons = async ({ userId }: RegisteredPartner): Promise<PartnerCoupon[]> => {
  if (!userId) return [];
  return ((await ensureSuccess(getCouponList(userId))).data ?? []).filter(({ state }) => state === 1);
};

const USED = 2;

/** Adds the number of a refusal to its text. */
const withRefusalNumber = (request: Promise<CloudResult>) =>
  ensureSuccess(request).catch((error) => {
    throw error instanceof Refused ? new Refused(`${error.message} (${error.code})`, error.code) : error;
  });

const isSpent = async ({ couponCode }: PartnerCoupon, { userId }: RegisteredPartner) => {
  const { data = [] } = await ensureSuccess(getCouponList(userId));
  return data.some((coupon) => coupon.couponCode === couponCode && coupon.state === USED);
};

/** Returns the partner's present state, or undefined if he is no longer listed. */
const readState = async ({ documentId }: RegisteredPartner, { userId }: PartnerRoleInfo) =>
  (await readPartners(`${userId}`)).find((partner) => partner.documentId === documentId)?.state;

type Review = {
  item: RegisteredPartner;
  roleInfo: PartnerRoleInfo;
  amount: string;
  picture: UploadPicture;
  focus: Focus;
  coupon?: PartnerCoupon;
  /** Called once the coupon is spent, or may be: then the user can't choose another one. */
  onSpent: () => void;
};

/**
 * Spends the partner's coupon, if there is one, then sends his first order and what he works on. After a failure, the
 * next call does only what is missing. `onSpent` is called when the coupon is spent, or may have been.
 */
export const sendReview = async (
  progress: ChangeProgress,
  { item, roleInfo, coupon, onSpent, ...review }: Review,
): Promise<void> => {
  /**
   * Returns the steps that are still needed: spending the coupon, and sending the review. Throws if a colleague has
   * already reviewed the partner.
   */
  const planSteps = async () => {
    const { amount, picture, focus } = review;
    const order: PartnerReview = {
      documentId: item.documentId,
      companyName: item.companyName,
      orderAmount: amount,
      poName: picture.name,
      poContent: await pictureData(picture),
      operatorId: roleInfo.userId,
      operatorName: roleInfo.userName,
      ...toFields(focus),
    };
    // If a colleague has reviewed the partner already, the coupon would be wasted.
    if ((await readState(item, roleInfo)) !== WAITS_FOR_REVIEW) throw new Error(I18n.t('Partner.notWaiting'));
    const certifyStep = {
      run: () => failsWith('Partner.submitFailed', withRefusalNumber(certifyPartner(order))),
      // The review has arrived once the partner is under review or certified.
      isDone: async () => !!(await readState(item, roleInfo)),
    };
    if (!coupon || (await isSpent(coupon, item))) return [certifyStep];
    const spendStep = {
      run: () =>
        failsWith(
          'Workshop.couponUseFailed1',
          withRefusalNumber(settleCoupon(coupon.couponCode, amount, item.account ?? '')),
        ),
      isDone: () => isSpent(coupon, item),
    };
    return [spendStep, { run: async () => onSpent() }, certifyStep];
  };
  try {
    await runSteps(progress, { ...review, coupon }, planSteps);
  } catch (error) {
    // The coupon may have been spent: don't let the user choose another one.
    if (coupon && progress.steps?.isUnanswered) onSpent();
    throw error;
  }
};
