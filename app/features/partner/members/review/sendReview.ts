import type { UploadPicture } from '#/components/media/ImageUploader';
import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import {
  certifyPartner,
  getCouponList,
  type PartnerCoupon,
  type PartnerRoleInfo,
  settleCoupon,
} from '../../accounts/partnerCalls';
import { failsWith } from '../../failsWith';
import { type Focus, toFields } from '../focus';
import { pictureData } from '../pictureData';
import { type RegisteredPartner, readPartners } from './registeredPartners';

/** The partner's coupons that he wants to have taken off his order. */
export const readOpenCoupons = async ({ userId }: RegisteredPartner): Promise<PartnerCoupon[]> => {
  if (!userId) return [];
  return ((await ensureSuccess(getCouponList(userId))).data ?? []).filter(({ state }) => state === 1);
};

const USED = 2;

/** A refusal comes with its number. */
const numbered = (request: Promise<CloudResult>) =>
  ensureSuccess(request).catch((error) => {
    throw error instanceof Refused ? new Refused(`${error.message} (${error.code})`, error.code) : error;
  });

const isSpent = async ({ couponCode }: PartnerCoupon, { userId }: RegisteredPartner) => {
  const { data = [] } = await ensureSuccess(getCouponList(userId));
  return data.some((one) => one.couponCode === couponCode && one.state === USED);
};

/** How the partner stands now; undefined when he is no longer the user's. */
const stateOf = async ({ documentId }: RegisteredPartner, { userId }: PartnerRoleInfo) =>
  (await readPartners(`${userId}`)).find((partner) => partner.documentId === documentId)?.state;

type Review = {
  item: RegisteredPartner;
  roleInfo: PartnerRoleInfo;
  amount: string;
  picture: UploadPicture;
  focus: Focus;
  coupon?: PartnerCoupon;
  /** The coupon is spent for good, whatever becomes of the review, or may be. */
  onSpent: () => void;
};

/** Takes the coupon first, and then sends the partner's first order with what he works on. */
export const sendReview = (
  begun: ChangeProgress,
  { item, roleInfo, coupon, onSpent, ...review }: Review,
): Promise<void> =>
  runSteps(begun, { ...review, coupon }, async () => {
    const { amount, picture, focus } = review;
    const order = {
      documentId: item.documentId,
      companyName: item.companyName,
      orderAmount: amount,
      poName: picture.name,
      poContent: await pictureData(picture),
      operatorId: roleInfo.userId,
      operatorName: roleInfo.userName,
      ...toFields(focus),
    };
    // A colleague may have been faster, and the coupon would be gone for nothing.
    if ((await stateOf(item, roleInfo)) !== 0) throw new Error(I18n.t('Partner.notWaiting'));
    const certify = {
      run: () => failsWith('Partner.submitFailed', numbered(certifyPartner(order))),
      isDone: async () => !!(await stateOf(item, roleInfo)),
    };
    if (!coupon || (await isSpent(coupon, item))) return [certify];
    const spend = {
      run: () =>
        failsWith('Workshop.couponUseFailed1', numbered(settleCoupon(coupon.couponCode, amount, item.account ?? ''))),
      isDone: () => isSpent(coupon, item),
    };
    return [spend, { run: async () => onSpent() }, certify];
  }).catch((error) => {
    // Another coupon would be spent as well.
    if (coupon && begun.way?.isOpen) onSpent();
    throw error;
  });
