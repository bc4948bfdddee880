import type { UploadPicture } from '#/components/media/ImageUploader';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandData } from '#/services/cloud/cloudCall';
import {
  certifyPartner,
  getCouponList,
  type PartnerCoupon,
  type PartnerRoleInfo,
  settleCoupon,
} from '../../accounts/partnerCalls';
import { type Focus, toFields } from '../focus';
import { pictureData } from '../pictureData';
import { type RegisteredPartner, readPartners } from './registeredPartners';

/** The partner's coupons that he wants to have taken off his order. */
export const readOpenCoupons = async ({ userId }: RegisteredPartner): Promise<PartnerCoupon[]> => {
  if (!userId) return [];
  return ((await demandData(getCouponList(userId))) ?? []).filter(({ state }) => state === 1);
};

const USED = 2;

const withReason = (key: string, { msg, code }: { msg: string; code?: number }) =>
  new Error(sentences(I18n.t(key), code === undefined ? msg : `${msg} (${code})`));

/** It is spent for good, whatever becomes of the review. */
const spend = async ({ couponCode }: PartnerCoupon, amount: string, item: RegisteredPartner) => {
  const reply = await settleCoupon(couponCode, amount, item.account ?? '');
  if (reply.success) return;
  // Without an answer it may be spent all the same.
  const coupons = reply.code === undefined ? (await getCouponList(item.userId)).data : undefined;
  if (coupons?.some((one) => one.couponCode === couponCode && one.state === USED)) return;
  throw withReason('Workshop.couponUseFailed1', reply);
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
  /** The code of a coupon that an earlier try has spent. */
  spent?: string;
  onSpent: (couponCode: string) => void;
};

/** Takes the coupon first, and then sends the partner's first order with what he works on. */
export const sendReview = async (review: Review): Promise<void> => {
  const { item, roleInfo, amount, picture, focus, coupon, spent, onSpent } = review;
  const poContent = await pictureData(picture);
  // A colleague may have been faster, and the coupon would be gone for nothing.
  const state = await stateOf(item, roleInfo);
  if (state !== 0) throw new Error(I18n.t('Partner.notWaiting'));
  if (coupon && coupon.couponCode !== spent) {
    await spend(coupon, amount, item);
    onSpent(coupon.couponCode);
  }
  const reply = await certifyPartner({
    documentId: item.documentId,
    companyName: item.companyName,
    orderAmount: amount,
    poName: picture.name,
    poContent,
    operatorId: roleInfo.userId,
    operatorName: roleInfo.userName,
    ...toFields(focus),
  });
  if (reply.success) return;
  // Without an answer it may have arrived all the same.
  if (reply.code === undefined && (await stateOf(item, roleInfo).catch(() => 0))) return;
  throw withReason('Partner.submitFailed', reply);
};
