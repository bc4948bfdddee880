import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import {
  getSubAccountList,
  getSubAccountListByNimbo4,
  isSameAccount,
  masterBindSub,
  masterUpdateSubState,
  type PartnerRoleInfo,
  readRole,
  recordBinding,
  type SubBindApplication,
  type SubBindRequest,
} from './partnerCalls';

// The accounts below a partner's master account, and those that want to belong there.

export const SUB_ACCOUNTS_KEY = 'sub-accounts';

/** A sub-account has no state, an application has. */
export type SubAccountRecord = Pick<SubBindApplication, 'subUserId' | 'subUserName'> & Partial<SubBindApplication>;

const readBound = async (): Promise<SubAccountRecord[]> =>
  ((await ensureSuccess(getSubAccountList())).data ?? []).map((one) => ({
    ...one,
    subUserId: one.userId,
    subUserName: one.userName,
  }));

const readApplications = async (): Promise<SubBindApplication[]> =>
  (await ensureSuccess(getSubAccountListByNimbo4())).data ?? [];

type SubAccounts = {
  /** Of who asks; only a partner's manager account has sub-accounts. */
  role: PartnerRoleInfo;
  open: SubAccountRecord[];
  bound: SubAccountRecord[];
  refused: SubAccountRecord[];
};

export const isMaster = ({ role }: PartnerRoleInfo): boolean => role === 'partnerrole';

export const readSubAccounts = async (): Promise<SubAccounts> => {
  const role = await readRole();
  if (!isMaster(role)) return { role, open: [], bound: [], refused: [] };
  const [bound, applications] = await Promise.all([readBound(), readApplications()]);
  const inState = (state: string) => applications.filter(({ processStatus }) => processStatus === state);
  const open = inState('pending');
  // Whoever was refused may have applied again.
  const others = new Set([...open, ...bound].map(({ subUserId }) => subUserId.toLowerCase()));
  const refused = inState('refuse').filter(({ subUserId }) => !others.has(subUserId.toLowerCase()));
  return { role, open, bound, refused };
};

export const useReadSubAccounts = (account: string) => useRead([SUB_ACCOUNTS_KEY, account], readSubAccounts);

const isBound = async ({ subUserId }: SubBindRequest) =>
  (await readBound()).some((one) => isSameAccount(one.subUserId, subUserId));

const statusOf = async (id: SubBindRequest['id']) =>
  (await readApplications()).find((one) => one.id === id)?.processStatus;

const findPending = async ({ subUserId }: SubBindRequest) =>
  (await readApplications()).find((one) => one.processStatus === 'pending' && isSameAccount(one.subUserId, subUserId));

/**
 * Takes somebody on, with the application that is answered or without one. Two services have to learn of it: what an earlier
 * try has reached stays, and the rest follows.
 */
export const takeOn = async (request: SubBindRequest): Promise<void> => {
  if (request.id && !/^(pending|agree)$/.test((await statusOf(request.id)) ?? '')) {
    throw new Error(I18n.t('Partner.notOpen'));
  }
  // Whoever is added by his address may have applied himself.
  const id = request.id ?? (await findPending(request))?.id;
  const mode = id ? 'update' : 'add';
  if (!(await isBound(request))) {
    await makeChange(
      () => ensureSuccess(masterBindSub({ ...request, id }, mode)),
      () => isBound(request),
    );
  }
  const isRecorded = async () =>
    (await readApplications()).some(
      (one) => one.processStatus === 'agree' && (id ? one.id === id : isSameAccount(one.subUserId, request.subUserId)),
    );
  if (await isRecorded()) return;
  await makeChange(() => ensureSuccess(recordBinding({ ...request, id }, mode)), isRecorded);
};

export const refuseRequest = async (request: SubBindRequest, reason: string): Promise<void> => {
  const status = await statusOf(request.id);
  if (status === 'refuse') return;
  // Of an approval that was cut short the application still waits.
  if (status !== 'pending' || (await isBound(request))) throw new Error(I18n.t('Partner.notOpen'));
  await makeChange(
    () => ensureSuccess(masterUpdateSubState(request.id, 'refuse', reason)),
    async () => (await statusOf(request.id)) === 'refuse',
  );
};
