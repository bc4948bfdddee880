import type { PartnerCoupon } from '../../accounts/partnerCalls';

export const COUPONS_KEY = 'partner coupons';

const WEEK = 604800000;

type Face = {
  /** What can be done with it. */
  act?: 'use' | 'takeBack';
  /** The text for a used or expired coupon. */
  stamp?: string;
};

const faces: Record<number, Face> = {
  0: { act: 'use' },
  1: { act: 'takeBack' },
  2: { stamp: 'Workshop.alreadyVerify' },
  3: { act: 'use' },
  4: { stamp: 'Workshop.alreadyExpired' },
};

/** An unknown state has neither. */
export const faceOf = ({ state }: PartnerCoupon): Face => faces[state] ?? {};

/** The key of the picture that marks a coupon. */
export const markOf = ({ expire, createTime, state }: PartnerCoupon, now: number): string | undefined => {
  if (expire) return 'ScheduleEnImgPath.ScheduleEn_expire';
  const isNew = (state === 0 || state === 3) && now - createTime < WEEK;
  return isNew ? 'ScheduleEnImgPath.ScheduleEn_new' : undefined;
};

export const shownCode = (code: string): string => (code.length > 15 ? code.slice(0, 14) : code);
