import { I18n } from '#/core/text/I18n';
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
import { callInTenant } from '#/services/cloud/tenants';
import { demandOf } from './asking';

/** What a user tells of a recorder. Without `nvrPwd` the password stays as it is. */
export type RecorderFields = {
  nvrName: string;
  nvrIp: string;
  nvrUser: string;
  nvrPwd?: string;
  nvrManufacturer?: string | number;
};

const ipcUplinkSw = 'SMART';

/** Phones put a blank behind a word that they complete. */
const trimmed = <F extends Partial<RecorderFields>>(fields: F): F => {
  const trim = (value: unknown) => (typeof value === 'string' ? value.trim() : value);
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, trim(value)])) as F;
};

export const readRecorders = async (network: NetworkRecord): Promise<NvrRecord[]> => {
  const { list } = await demandOf(network, () => getNvr(network.nimboGroupId));
  return demandList(list).sort((a, b) => Number(a.id) - Number(b.id));
};

export const readMakers = async () => {
  const { success, msg, list } = await getSupportedNvrManu();
  if (!success) throw new Error(msg);
  return demandList(list);
};

/** Whether somebody has agreed for this network that the cloud may sign in to its recorders. */
export const hasAgreed = async (network: NetworkRecord): Promise<boolean> => {
  const { success, data } = await callInTenant(network, () => isUserAgreeNvrUserAgreement(network.nimboGroupId));
  return success && data === true;
};

/** Writes the given fields over what the cloud has by now. The maker stays. */
export const changeRecorder = async (
  network: NetworkRecord,
  id: NvrRecord['id'],
  { nvrManufacturer: _, ...changes }: Partial<RecorderFields>,
) => {
  const now = (await readRecorders(network)).find((recorder) => recorder.id === id);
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
  await demandOf(network, () => updateNvr(body));
};

/** One that is there already, such as after a lost answer, gets what was typed and is not added twice. */
export const addRecorder = async (network: NetworkRecord, recorder: RecorderFields) => {
  const sameAddress = async () => (await readRecorders(network)).find(({ nvrIp }) => nvrIp === recorder.nvrIp);
  const known = await sameAddress();
  if (known) return changeRecorder(network, known.id, recorder);
  const { nvrPwd = '', ...fields } = recorder;
  const body = { groupId: network.nimboGroupId, ...trimmed({ ...fields, nvrPwd }), ipcUplinkSw } as const;
  const { success, msg } = await callInTenant(network, () => addNvr(body));
  if (!success && !(await sameAddress().catch(() => undefined))) throw new Error(msg);
};

export const deleteRecorder = async (network: NetworkRecord, { id }: Pick<NvrRecord, 'id'>) => {
  const { success, msg } = await callInTenant(network, () => deleteNvr(network.nimboGroupId, id));
  if (success) return;
  const left = await readRecorders(network).catch(() => undefined);
  if (!left || left.some((recorder) => recorder.id === id)) throw new Error(msg);
};
