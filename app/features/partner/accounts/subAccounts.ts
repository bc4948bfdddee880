import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import {
  getSubAccountList,
  getSubAccountListByNimbo4,
  isOwnAccount,
  isSameAccount,
  masterBindSub,
  masterUpdateSubState,
  type PartnerRoleInfo,
  readRole,
  recordBinding,
  type SubBindApplication,
  type SubBindRequest,
} from './partnerCalls';

// The sub-accounts of a partner's master account, and the applications to it.

export const SUB_ACCOUNTS_KEY = 'sub-accounts';

/** Only an application has a `processStatus`. */
export type SubAccountRecord = Pick<SubBindApplication, 'subUserId' | 'subUserName'> & Partial<SubBindApplication>;

const readBoundAccounts = async (): Promise<SubAccountRecord[]> =>
  ((await ensureSuccess(getSubAccountList())).data ?? []).map((account) => ({
    ...account,
    subUserId: account.userId,
    subUserName: account.userName,
  }));

const readApplications = async (): Promise<SubBindApplication[]> =>
  (await ensureSuccess(getSubAccountListByNimbo4())).data ?? [];

type SubAccounts = {
  /** The user's role. Only a master account has sub-accounts. */
  role: PartnerRoleInfo;
  openApplications: SubAccountRecord[];
  boundAccounts: SubAccountRecord[];
  refusedApplications: SubAccountRecord[];
};

export const isMaster = ({ role }: PartnerRoleInfo): boolean => role === 'partnerrole';

/** Reads the user's sub-accounts and the applications to become one. */
export const readSubAccounts = async (): Promise<SubAccounts> => {
  const role = await readRole();
  if (!isMaster(role)) return { role, openApplications: [], boundAccounts: [], refusedApplications: [] };
  const [boundAccounts, applications] = await Promise.all([readBoundAccounts(), readApplications()]);
  const inState = (state: string) => applications.filter(({ processStatus }) => processStatus === state);
  const openApplications = inState('pending');
  // A refused applicant may have applied again.
  const otherUserIds = new Set([...openApplications, ...boundAccounts].map(({ subUserId }) => subUserId.toLowerCase()));
  const refusedApplications = inState('refuse').filter(({ subUserId }) => !otherUserIds.has(subUserId.toLowerCase()));
  return { role, openApplications, boundAccounts, refusedApplications };
};

export const useReadSubAccounts = (account: string) => useRead([SUB_ACCOUNTS_KEY, account], readSubAccounts);

const isBound = async ({ subUserId }: SubBindRequest) =>
  (await readBoundAccounts()).some((account) => isSameAccount(account.subUserId, subUserId));

const readStatus = async (id: SubBindRequest['id']) =>
  (await readApplications()).find((application) => application.id === id)?.processStatus;

const findOpenApplication = async ({ subUserId }: SubBindRequest) =>
  (await readApplications()).find(
    (application) => application.processStatus === 'pending' && isSameAccount(application.subUserId, subUserId),
  );

/**
 * Makes an account a sub-account of the user's, whether it has applied or not. Two services have to store this. After a
 * failure, the next call does only what is missing.
 */
export const addSubAccount = async (request: SubBindRequest): Promise<void> => {
  if (isOwnAccount(request.subUserId)) throw new Error(I18n.t('Partner.ownSubAccount'));
  // An approved application is accepted, too: an earlier try may have got so far.
  if (request.id && !/^(pending|agree)$/.test((await readStatus(request.id)) ?? '')) {
    throw new Error(I18n.t('Partner.notOpen'));
  }
  // An account that is added by its address may have applied, too.
  const id = request.id ?? (await findOpenApplication(request))?.id;
  const mode = id ? 'update' : 'add';
  if (!(await isBound(request))) {
    await makeChange(
      () => ensureSuccess(masterBindSub({ ...request, id }, mode)),
      () => isBound(request),
    );
  }
  const isRecorded = async () =>
    (await readApplications()).some(
      (application) =>
        application.processStatus === 'agree' &&
        (id ? application.id === id : isSameAccount(application.subUserId, request.subUserId)),
    );
  if (await isRecorded()) return;
  await makeChange(() => ensureSuccess(recordBinding({ ...request, id }, mode)), isRecorded);
};

/** Refuses an application to become a sub-account. */
export const refuseApplication = async (request: SubBindRequest, reason: string): Promise<void> => {
  const status = await readStatus(request.id);
  if (status === 'refuse') return;
  // After an interrupted approval, the application still waits.
  if (status !== 'pending' || (await isBound(request))) throw new Error(I18n.t('Partner.notOpen'));
  await makeChange(
    () => ensureSuccess(masterUpdateSubState(request.id, 'refuse', reason)),
    async () => (await readStatus(request.id)) === 'refuse',
  );
};
