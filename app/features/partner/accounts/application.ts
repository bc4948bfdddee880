import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { failsWith } from '../failsWith';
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

export const APPLICATION_KEY = 'sub-account application';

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

const latest = async () => (await ensureSuccess(getApplyStateBySub())).data?.list?.[0];

/** `known`: the user's role as the opener has read it. */
export const readStanding = async (known?: PartnerRoleInfo): Promise<Standing> => {
  if (known && masterOf(known)) return { state: 'bound', master: masterOf(known) };
  // He may have been taken on since. He belongs to his master before the application says so, which is why that is read first.
  const application = await latest();
  const role = await readRole();
  if (masterOf(role)) return { state: 'bound', master: masterOf(role) };
  const posts = (await ensureSuccess(getWorkpostList())).data ?? [];
  if (application?.processStatus === 'pending') return { state: 'waiting', role, posts, application };
  if (application?.processStatus === 'refuse') return { state: 'refused', role, posts, application };
  // He was taken on once and belongs to nobody any more: the old answer would stand in the way of a new application.
  if (application?.processStatus === 'agree' && !role.masterAccount) await cancelApplyBySub();
  return { state: 'none', role, posts };
};

/** Fails unless a partner is managed with this mail address. */
export const checkMaster = async (email: string): Promise<void> => {
  const { data } = await failsWith('Partner.managerAccountError', ensureSuccess(getPartnerUserRole(email)));
  if (data?.role !== 'partnerrole') throw new Error(I18n.t('Partner.notManagerAccount'));
};

const partnerTypes = ['VAD', 'JP', 'RZ', 'SUB', 'YP', 'TX', 'ZL', 'ZC'];

/** Somebody who is a partner himself is told what it means to belong to another one. */
export const riskOf = ({ partnerType = '', companyName: company }: PartnerRoleInfo): string | undefined =>
  partnerTypes.includes(partnerType) ? I18n.t('Partner.bindTips', { company, type: partnerType }) : undefined;

export type Application = { master: string; workPostCode: string; reason: string };

export const apply = async ({ master, workPostCode, reason }: Application): Promise<void> => {
  const { account = '', firstName, lastName = '' } = store.getState().app.nimboAuth ?? {};
  const subUserName = firstName ? `${firstName} ${lastName}`.trim() : '';
  const request = { subUserId: account, subUserName, workPostCode, subSuggestion: reason };
  const isThere = async () => {
    const now = await latest();
    const isSame = now?.workPostCode === workPostCode && now.subSuggestion === reason;
    return isSame && now.processStatus === 'pending' && isSameAccount(now.masterUserId, master);
  };
  await failsWith(
    'Partner.applyFailed',
    makeChange(() => ensureSuccess(subRequestBindMaster(request, master)), isThere),
  );
};

/** The service withdraws what came last, also what has been approved meanwhile. */
export const withdraw = async (): Promise<void> => {
  const last = await latest();
  if (last?.processStatus === 'repealed') return;
  if (last?.processStatus !== 'pending') throw new Error(I18n.t('Partner.notOpen'));
  await makeChange(
    () => ensureSuccess(cancelApplyBySub()),
    async () => (await latest())?.processStatus === 'repealed',
  );
};
