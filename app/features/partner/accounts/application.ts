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
  isOwnAccount,
  isSameAccount,
  type PartnerRoleInfo,
  readRole,
  type SubBindApplication,
  type SubBindRequest,
  subRequestBindMaster,
  type WorkPost,
} from './partnerCalls';

// The user's application to a partner's master account.

export const APPLICATION_KEY = 'sub-account application';

/** The user's relation to a master account. */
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

const readLatestApplication = async () => (await ensureSuccess(getApplyStateBySub())).data?.list?.[0];

/** Reads the user's relation to a master account. `knownRole`: the user's role, if it has been read already. */
export const readStanding = async (knownRole?: PartnerRoleInfo): Promise<Standing> => {
  if (knownRole && masterOf(knownRole)) return { state: 'bound', master: masterOf(knownRole) };
  // The user may have been accepted since. His role changes before the application does, so read the application first.
  const application = await readLatestApplication();
  const role = await readRole();
  if (masterOf(role)) return { state: 'bound', master: masterOf(role) };
  const posts = (await ensureSuccess(getWorkpostList())).data ?? [];
  if (application?.processStatus === 'pending') return { state: 'waiting', role, posts, application };
  if (application?.processStatus === 'refuse') return { state: 'refused', role, posts, application };
  // The user no longer has a master account, and the old approval would prevent a new application.
  if (application?.processStatus === 'agree' && !role.masterAccount) await cancelApplyBySub();
  return { state: 'none', role, posts };
};

/** Throws unless this mail address belongs to another partner's master account. */
export const checkMaster = async (email: string): Promise<void> => {
  if (isOwnAccount(email)) throw new Error(I18n.t('Partner.ownAccount'));
  const { data } = await failsWith('Partner.managerAccountError', ensureSuccess(getPartnerUserRole(email)));
  if (data?.role !== 'partnerrole') throw new Error(I18n.t('Partner.notManagerAccount'));
};

const partnerTypes = ['VAD', 'JP', 'RZ', 'SUB', 'YP', 'TX', 'ZL', 'ZC'];

/** Returns a warning if the user is a partner himself. */
export const riskOf = ({ partnerType = '', companyName: company }: PartnerRoleInfo): string | undefined =>
  partnerTypes.includes(partnerType) ? I18n.t('Partner.bindTips', { company, type: partnerType }) : undefined;

export type Application = { master: string; workPostCode: string; reason: string };

/**
 * Applies for the user to become a sub-account of a partner's master account. If the reply is lost, checks whether the
 * application has arrived. Throws if it hasn't.
 */
export const applyToMaster = async ({ master, workPostCode, reason }: Application): Promise<void> => {
  const { account = '', firstName, lastName = '' } = store.getState().app.nimboAuth ?? {};
  const subUserName = firstName ? `${firstName} ${lastName}`.trim() : '';
  const request: SubBindRequest = { subUserId: account, subUserName, workPostCode, subSuggestion: reason };
  const isReceived = async () => {
    const currentApplication = await readLatestApplication();
    const isSame = currentApplication?.workPostCode === workPostCode && currentApplication.subSuggestion === reason;
    return (
      isSame && currentApplication.processStatus === 'pending' && isSameAccount(currentApplication.masterUserId, master)
    );
  };
  await failsWith(
    'Partner.applyFailed',
    makeChange(() => ensureSuccess(subRequestBindMaster(request, master)), isReceived),
  );
};

/**
 * Withdraws the application. Checks first that it is open: the service would also withdraw an application that has been
 * approved meanwhile.
 */
export const withdrawApplication = async (): Promise<void> => {
  const lastApplication = await readLatestApplication();
  if (lastApplication?.processStatus === 'repealed') return;
  if (lastApplication?.processStatus !== 'pending') throw new Error(I18n.t('Partner.notOpen'));
  await makeChange(
    () => ensureSuccess(cancelApplyBySub()),
    async () => (await readLatestApplication())?.processStatus === 'repealed',
  );
};
