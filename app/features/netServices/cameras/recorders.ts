import { Refused } from '#/core/changes/ensureSuccess';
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

/** The cloud wants this field with each recorder. It never has another value. */
const ipcUplinkSw = 'SMART';

/** Removes the spaces that keyboards add after words. Those of a password belong to it. */
const trimmed = <F extends Partial<RecorderFields>>(fields: F): F =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'string' && name !== 'nvrPwd' ? value.trim() : value,
    ]),
  ) as F;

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

type Login = Pick<NvrRecord, 'nvrIp' | 'nvrUser' | 'nvrName'>;

const isSameLogin = (a: Login, b: Login) => a.nvrIp === b.nvrIp && a.nvrUser === b.nvrUser && a.nvrName === b.nvrName;

/**
 * Changes the given fields of a recorder, but never its maker; the others stay as the cloud has them now. Throws if
 * the recorder is gone, or if another one has the new address. Remote access to its former address ends.
 */
export const changeRecorder = async (
  network: NetworkRecord,
  id: NvrRecord['id'],
  { nvrManufacturer: _, ...changes }: Partial<RecorderFields>,
) => {
  const allRecorders = await readRecorders(network);
  const currentRecorder = allRecorders.find((recorder) => recorder.id === id);
  if (!currentRecorder) throw new Error(I18n.t('ipc.recorderGone'));
  const { nvrIp, nvrUser = '', nvrName = '' } = currentRecorder;
  const before = { nvrIp, nvrUser, nvrName };
  const after: RecorderChange = {
    groupId: network.nimboGroupId,
    id,
    ...before,
    ...trimmed(changes),
    ipcUplinkSw,
  };
  const isMoved = after.nvrIp !== nvrIp;
  if (isMoved) demandFree(after.nvrIp, allRecorders);

  const isSaved = async () => {
    const recorder = (await readRecorders(network)).find((recorder) => recorder.id === id);
    return !!recorder && isSameLogin(recorder, after);
  };
  // The cloud doesn't return passwords: if only that changes, nothing shows whether it was saved.
  const isOnlyPassword = after.nvrPwd !== undefined && isSameLogin(before, after);
  await changeAtCloud(network, () => updateNvr(after), isOnlyPassword ? undefined : isSaved);
  if (isMoved) await endRecorderAccess(network, nvrIp);
};

/** How far a form has come with adding its recorder. It is kept as long as the form is open. */
export type AddProgress = {
  /** A recorder at this address is the form's own, even if no answer came. */
  sentTo?: string;
  /** The form's own recorder, once it has been found. */
  id?: NvrRecord['id'];
};

/**
 * Adds a recorder to a network. If an earlier press has added it already, changes that one instead. Throws if another
 * recorder has the address. `progress`: kept by the form between its presses.
 */
export const addRecorder = async (network: NetworkRecord, recorder: RecorderFields, progress: AddProgress = {}) => {
  const { nvrPwd = '', nvrIp, nvrManufacturer, ...fields } = recorder;
  const allRecorders = await readRecorders(network);
  // Until the recorder's id is known, it is recognised by the address that an earlier press has sent.
  const addedRecorder = allRecorders.find(({ id, nvrIp }) =>
    progress.id === undefined ? nvrIp === progress.sentTo : id === progress.id,
  );
  if (addedRecorder) {
    progress.id = addedRecorder.id;
    return changeRecorder(network, addedRecorder.id, recorder);
  }
  demandFree(nvrIp, allRecorders);
  const body: NewRecorder = {
    groupId: network.nimboGroupId,
    ...trimmed({ ...fields, nvrIp, nvrPwd }),
    nvrManufacturer: nvrManufacturer || undefined,
    ipcUplinkSw,
  };
  progress.sentTo = nvrIp;
  try {
    await changeAtCloud(
      network,
      () => addNvr(body),
      async () => (await readRecorders(network)).some((savedRecorder) => savedRecorder.nvrIp === nvrIp),
    );
  } catch (error) {
    // If the cloud refused it, a recorder that appears at this address is another user's.
    if (error instanceof Refused) progress.sentTo = undefined;
    throw error;
  }
};

/** Deletes a recorder from the cloud, and ends the remote access to it. */
export const deleteRecorder = async (network: NetworkRecord, { id, nvrIp }: Pick<NvrRecord, 'id' | 'nvrIp'>) => {
  await changeAtCloud(
    network,
    (groupId) => deleteNvr(groupId, id),
    async () => !(await readRecorders(network)).some((recorder) => recorder.id === id),
  );
  await endRecorderAccess(network, nvrIp);
};
