import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addNvr,
  deleteNvr,
  getNvr,
  getSupportedNvrManu,
  isUserAgreeNvrUserAgreement,
  type NewRecorder,
  type NvrRecord,
  type RecorderChange,
  updateNvr,
} from '#/services/cloud/cameras';
import { demandList } from '#/services/cloud/cloudCall';
import { endRecorderAccess } from './remoteAccess';

/** The fields of a recorder's form. Without `nvrPwd`, the password stays as it is. */
export type RecorderFields = {
  nvrName: string;
  nvrIp: string;
  nvrUser: string;
  nvrPwd?: string;
  /** Empty if the cloud's list lacks the maker. */
  nvrManufacturer?: string | number;
};

const ipcUplinkSw = 'SMART';

/** Removes the spaces that keyboards add after words. */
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

/** Returns whether a user has allowed the cloud to sign in to this network's recorders. */
export const hasAgreed = async (network: NetworkRecord): Promise<boolean> =>
  (await atCloud(network, isUserAgreeNvrUserAgreement)).data === true;

const demandFree = (nvrIp: string, otherRecorders: NvrRecord[]) => {
  const existingRecorder = otherRecorders.find((recorder) => recorder.nvrIp === nvrIp);
  if (existingRecorder) throw new Error(I18n.t('ipc.addressTaken', { name: existingRecorder.nvrName || nvrIp }));
};

/** Changes the given fields, but never the maker; the others stay as they are now. Remote access to a former address ends. */
export const changeRecorder = async (
  network: NetworkRecord,
  id: NvrRecord['id'],
  { nvrManufacturer: _, ...changes }: Partial<RecorderFields>,
) => {
  const allRecorders = await readRecorders(network);
  const currentRecorder = allRecorders.find((recorder) => recorder.id === id);
  if (!currentRecorder) throw new Error(I18n.t('ipc.recorderGone'));
  const { nvrIp, nvrUser = '', nvrName = '' } = currentRecorder;
  const body: RecorderChange = {
    groupId: network.nimboGroupId,
    id,
    nvrIp,
    nvrUser,
    nvrName,
    ...trimmed(changes),
    ipcUplinkSw,
  } as const;
  if (body.nvrIp !== nvrIp) demandFree(body.nvrIp, allRecorders);
  const { nvrPwd: _password, ...told } = body;
  const isChanged = async () => {
    const recorder = (await readRecorders(network)).find((recorder) => recorder.id === id);
    const { nvrIp, nvrUser, nvrName } = told;
    return recorder?.nvrIp === nvrIp && recorder.nvrUser === nvrUser && recorder.nvrName === nvrName;
  };
  // The cloud doesn't return passwords: if only that changes, nothing shows whether it was saved.
  const canTell =
    body.nvrPwd === undefined || body.nvrIp !== nvrIp || told.nvrUser !== nvrUser || told.nvrName !== nvrName;
  await changeAtCloud(network, () => updateNvr(body), canTell ? isChanged : undefined);
  if (body.nvrIp !== nvrIp) await endRecorderAccess(network, nvrIp);
};

/** What a form has sent to add a recorder. It is kept as long as the form is open. */
export type RecorderDraft = {
  /** A recorder at this address is the form's own, even if no answer came. */
  sentTo?: string;
  /** The form's own recorder, once it has been found. */
  id?: NvrRecord['id'];
};

/** Adds a recorder, or changes it if an earlier press has added it. Throws if another recorder has the address. */
export const addRecorder = async (network: NetworkRecord, recorder: RecorderFields, draft: RecorderDraft = {}) => {
  const { nvrPwd = '', nvrIp, nvrManufacturer, ...fields } = recorder;
  const allRecorders = await readRecorders(network);
  const ownRecorder = allRecorders.find((otherRecorder) =>
    draft.id === undefined ? otherRecorder.nvrIp === draft.sentTo : otherRecorder.id === draft.id,
  );
  if (ownRecorder) {
    draft.id = ownRecorder.id;
    return changeRecorder(network, ownRecorder.id, recorder);
  }
  demandFree(nvrIp, allRecorders);
  const body: NewRecorder = {
    groupId: network.nimboGroupId,
    ...trimmed({ ...fields, nvrIp, nvrPwd }),
    nvrManufacturer: nvrManufacturer || undefined,
    ipcUplinkSw,
  };
  draft.sentTo = nvrIp;
  await changeAtCloud(
    network,
    () => addNvr(body),
    async () => (await readRecorders(network)).some((otherRecorder) => otherRecorder.nvrIp === nvrIp),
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
