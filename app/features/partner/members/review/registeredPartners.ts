import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, demandList } from '#/services/cloud/cloudCall';
import { type PartnerRoleInfo, readRole } from '../../accounts/partnerCalls';

/** The `state` of a partner who waits for the user's review. */
export const WAITS_FOR_REVIEW = 0;

/** A partner who has registered with the user's company. */
export type RegisteredPartner = {
  companyName: string;
  couponCount: number;
  /** 0: waits for the user's review; 1: under review; 2: certified. */
  state: number;
  documentId: string;
  /** His mail address. */
  account: string;
  /** The id by which his coupons are read. */
  userId: string;
};

export const PARTNERS_KEY = 'registered partners';

const getPartnerList = cloudCall(
  (userId: string): CloudRequest<{ data: RegisteredPartner[] }> => ({
    via: 'partner',
    method: 'POST',
    route: Urls.partnerIntlPath.getPartnerList,
    data: { userId },
    timeout: 8000,
  }),
);

export const readPartners = async (userId: string): Promise<RegisteredPartner[]> =>
  demandList((await ensureSuccess(getPartnerList(userId))).data);

/** Returns the partners, and the reviewer's role. */
export const readReviewer = async (
  userId: string,
): Promise<{ partners: RegisteredPartner[]; roleInfo: PartnerRoleInfo }> => {
  const [partners, role] = await Promise.all([readPartners(userId), readRole()]);
  return { partners, roleInfo: { ...role, userId: role.userId || userId } };
};
