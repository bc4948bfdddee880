import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addNvr,
  deleteNvr,
  getNvr,
  getSupportedNvrManu,
  isUserAgreeNvrUserAgreement,
  type NvrRecord,
  updateNvr,
} from '#/services/cloud/cameras';
import { demandList } from '#/services/cloud/cloudCall';
import { endRecorderAccess } from './remoteAccess';

/** What a user tells of a recorder. Without `nvrPwd` the password stays as it is. */
export type RecorderFields = {
  nvrName: string;
  nvrIp: string;
  nvrUser: string;
  nvrPwd?: string;
  /** Empty: the cloud's list doesn't have it. */
  nvrManufacturer?: string | number;
};

const ipcUplinkSw = 'SMART';

/** Phones put a blank behind a word that they complete. */
const trimmed = <F extends Partial<RecorderFields>>(fields: F): F => {
  const trim = (value: unknown) => (typeof value === 'string' ? value.trim() : value);
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, trim(value)])) as F;
};

export const readRecorders = async (network: NetworkRecord): Promise<NvrRecord[]> => {
  const { list } = await atCloud(network, getNvr);
  return demandList(list).sort((a, b) => Number(a.id) - Number(b.id));
};

export const readMakers = async () => {
  const { success, msg, list } = await getSupportedNvrManu();
  if (!success) throw new Error(msg);
  return demandList(list);
};

/** Whether somebody has agreed for this network that the cloud may sign in to its recorders. */
export const hasAgreed = async (network: NetworkRecord): Promise<boolean> =>
  (await atCloud(network, isUserAgreeNvrUserAgreement)).data === true;

const demandFree = (nvrIp: string, others: NvrRecord[]) => {
  const there = others.find((one) => one.nvrIp === nvrIp);
  if (there) throw new Error(I18n.t('ipc.addressTaken', { name: there.nvrName || nvrIp }));
};

/** Writes the given fields over what the cloud has by now. The maker stays; remote access to a former address ends. */
export const changeRecorder = async (
  network: NetworkRecord,
  id: NvrRecord['id'],
  { nvrManufacturer: _, ...changes }: Partial<RecorderFields>,
) => {
  const all = await readRecorders(network);
  const now = all.find((recorder) => recorder.id === id);
  if (!now) throw new Error(I18n.t('ipc.recorderGone'));
  const { nvrIp, nvrUser = '', nvrName = '' } = now;
  const body = {
    groupId: network.nimboGroupId,
    id,
    nvrIp,
    nvrUser,
    nvrName,
    ...trimmed(changes),
    ipcUplinkSw,
  } as const;
  if (body.nvrIp !== nvrIp) demandFree(body.nvrIp, all);
  const { nvrPwd: _password, ...told } = body;
  const isChanged = async () => {
    const one = (await readRecorders(network)).find((recorder) => recorder.id === id);
    const { nvrIp, nvrUser, nvrName } = told;
    return one?.nvrIp === nvrIp && one.nvrUser === nvrUser && one.nvrName === nvrName;
  };
  // The cloud tells no password: where nothing else changes, nobody can see whether it was taken.
  const canTell =
    body.nvrPwd === undefined || body.nvrIp !== nvrIp || told.nvrUser !== nvrUser || told.nvrName !== nvrName;
  await changeAtCloud(network, () => updateNvr(body), canTell ? isChanged : undefined);
  if (body.nvrIp !== nvrIp) await endRecorderAccess(network, nvrIp);
};

/** Lasts as long as the form. The recorder at the address `sentTo` may be its own, from a press without an answer; then `id`. */
export type RecorderDraft = { sentTo?: string; id?: NvrRecord['id'] };

/** A press after a lost answer changes what is there already. Another recorder at the address stays as it is. */
export const addRecorder = async (network: NetworkRecord, recorder: RecorderFields, draft: RecorderDraft = {}) => {
  const { nvrPwd = '', nvrIp, nvrManufacturer, ...fields } = recorder;
  const all = await readRecorders(network);
  const own = all.find((one) => (draft.id === undefined ? one.nvrIp === draft.sentTo : one.id === draft.id));
  if (own) {
    draft.id = own.id;
    return changeRecorder(network, own.id, recorder);
  }
  demandFree(nvrIp, all);
  const body = {
    groupId: network.nimboGroupId,
    ...trimmed({ ...fields, nvrIp, nvrPwd }),
    ...(nvrManufacturer && { nvrManufacturer }),
    ipcUplinkSw,
  } as const;
  draft.sentTo = nvrIp;
  await changeAtCloud(
    network,
    () => addNvr(body),
    async () => (await readRecorders(network)).some((one) => one.nvrIp === nvrIp),
  );
};

/** Remote access to it ends, too. */
export const deleteRecorder = async (network: NetworkRecord, { id, nvrIp }: Pick<NvrRecord, 'id' | 'nvrIp'>) => {
  await changeAtCloud(
    network,
    (groupId) => deleteNvr(groupId, id),
    async () => !(await readRecorders(network)).some((recorder) => recorder.id === id),
  );
  await endRecorderAccess(network, nvrIp);
};
