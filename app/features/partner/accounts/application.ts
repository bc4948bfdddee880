import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandData } from '#/services/cloud/cloudCall';
import {
  cancelApplyBySub,
  getApplyStateBySub,
  getPartnerUserRole,
  getWorkpostList,
  isSameAccount,
  type PartnerRoleInfo,
  readRole,
  type SubBindApplication,
  subRequestBindMaster,
  type WorkPost,
} from './partnerCalls';

// The user asks the manager account of a partner to take him on.

/** The key of its reads. */
export const APPLICATION = 'sub-account application';

/** How the user stands to a master account. */
export type Standing =
  | { state: 'bound'; master: string }
  | {
      state: 'none' | 'waiting' | 'refused';
      role: PartnerRoleInfo;
      posts: WorkPost[];
      application?: SubBindApplication;
    };

const masterOf = ({ role, masterAccount }: PartnerRoleInfo): string =>
  role === 'subaccountrole' ? (masterAccount ?? '') : '';

const latest = async () => (await demandData(getApplyStateBySub()))?.list?.[0];

/** `known`: the user's role as the opener has read it. */
export const readStanding = async (known?: PartnerRoleInfo): Promise<Standing> => {
  if (known && masterOf(known)) return { state: 'bound', master: masterOf(known) };
  // He may have been taken on since.
  const role = await readRole();
  if (masterOf(role)) return { state: 'bound', master: masterOf(role) };
  const posts = (await demandData(getWorkpostList())) ?? [];
  const application = await latest();
  if (application?.processStatus === 'pending') return { state: 'waiting', role, posts, application };
  if (application?.processStatus === 'refuse') return { state: 'refused', role, posts, application };
  // He was taken on once and belongs to nobody any more: the old answer would stand in the way of a new application.
  if (application?.processStatus === 'agree' && !role.masterAccount) await cancelApplyBySub();
  return { state: 'none', role, posts };
};

/** Fails unless a partner is managed with this mail address. */
export const checkMaster = async (email: string): Promise<void> => {
  const { success, msg, data } = await getPartnerUserRole(email);
  if (!success) throw new Error(sentences(I18n.t('Partner.managerAccountError'), msg));
  if (data?.role !== 'partnerrole') throw new Error(I18n.t('Partner.notManagerAccount'));
};

const types = ['VAD', 'JP', 'RZ', 'SUB', 'YP', 'TX', 'ZL', 'ZC'];

/** Somebody who is a partner himself is told what it means to belong to another one. */
export const riskOf = ({ partnerType = '', companyName: company }: PartnerRoleInfo): string | undefined =>
  types.includes(partnerType) ? I18n.t('Partner.bindTips', { company, type: partnerType }) : undefined;

export type Application = { master: string; workPostCode: string; reason: string };

export const apply = async ({ master, workPostCode, reason }: Application): Promise<void> => {
  const { account = '', firstName, lastName = '' } = store.getState().app.nimboAuth ?? {};
  const subUserName = firstName ? `${firstName} ${lastName}`.trim() : '';
  const request = { subUserId: account, subUserName, workPostCode, subSuggestion: reason };
  const { success, msg } = await subRequestBindMaster(request, master);
  if (success) return;
  // It may have arrived although the answer got lost.
  const now = await latest().catch(() => undefined);
  if (now?.processStatus === 'pending' && isSameAccount(now.masterUserId, master)) return;
  throw new Error(sentences(I18n.t('Partner.applyFailed'), msg));
};

/** The service withdraws what came last, also what has been approved meanwhile. */
export const withdraw = async (): Promise<void> => {
  const failure = I18n.t('Partner.cancelFailed');
  const last = await latest().catch(() => Promise.reject(new Error(failure)));
  if (last?.processStatus === 'repealed') return;
  if (last?.processStatus !== 'pending') throw new Error(I18n.t('Partner.notOpen'));
  const { success, msg } = await cancelApplyBySub();
  if (success) return;
  const now = await latest().catch(() => undefined);
  // Without an answer that is all there is to say.
  if (now?.processStatus !== 'repealed') throw new Error(msg === failure ? failure : `${failure}${msg}`);
};
