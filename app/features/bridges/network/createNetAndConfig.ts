import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import {
  deleteUnfinishedProject,
  readUnfinishedProjects,
  storeUnfinishedProject,
  type UnfinishedProject,
} from '#/model/create/unfinishedProjects';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbGetNetworkId, nbSetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { isElsewhere, isIn } from '../access/belonging';
import { getPykDeviceHostName, isHead } from '../access/bridgeNames';
import { accessOf, atBridge } from '../access/bridgeSession';
import { givePassword, loginAnew } from '../access/newPassword';
import { writeOverLink } from '../device/writeOverLink';
import type { NewBridges } from '../routes';
import { storeBridgeProject } from './bridgeProject';
import { isFinished, isFree } from './examineBridge';
import { bridgesOf, sharedWifi } from './loadBridges';

// While a project is being created, the phone stores it as begun. If that breaks off, the user can finish it or take it
// back when he returns to the bridges.

/**
 * Some bridges may already belong to the project, and have its password. The message says why, and how the user can go
 * on.
 */
export class Unfinished extends Error {
  constructor(reason = I18n.t('netBridgeMng.devPingFail')) {
    super(`${reason}\n${I18n.t('netBridgeMng.projectUnfinished')}`);
  }
}

/** Returns the found bridges that the project may take. */
const freeBridgesOf = ({ wdsList, network }: NewBridges) =>
  bridgesOf(wdsList).filter((bridge) => isFree(bridge, network));

const readBridges = async (target: NewBridges) => bridgesOf((await atBridge(target, readBridgePairs)).wdsList);

/**
 * Returns the serial numbers of the bridges, the farthest first: a bridge may be out of reach after its change, and
 * those behind it with it.
 */
const farthestFirst = (target: NewBridges) => {
  const { sn: connectedSn } = accessOf(target);
  const distance = (bridge: WdsPairDevice) => (bridge.sn === connectedSn ? 0 : isHead(bridge) ? 1 : 2);
  return freeBridgesOf(target)
    .sort((a, b) => distance(b) - distance(a))
    .map(({ sn }) => sn);
};

/** Puts a bridge into a project, or takes it out of its project if `lnid` is '0'. */
const setProjectOf = (target: NewBridges, sn: string, lnid: string, name: string) =>
  writeOverLink(
    () => atBridge(target, (weburl, sid) => nbSetNetworkId(weburl, sid, lnid, name, null, true, sn)),
    async () => {
      const current = await atBridge(target, (weburl, sid) => nbGetNetworkId(weburl, sid, true, sn));
      return isIn(current, lnid) && current.networkName === name;
    },
  );

const setPasswordOf = (target: NewBridges, sn: string, password: string) =>
  givePassword((work) => atBridge(target, work), target.network, password, sn);

/** Throws with the names of the missing bridges, if there are any. */
const refuseIfMissing = (missingBridges: WdsPairDevice[]) => {
  const names = listed(missingBridges.map(getPykDeviceHostName));
  if (names) throw new Error(I18n.t('netBridgeMng.noLongerFree', { names }));
};

/** Throws with the names of bridges that are gone or no longer fit: another user may have taken them. */
const demandBridges = async (
  target: NewBridges,
  isStillRight: (currentBridge: WdsPairDevice, foundBridge: WdsPairDevice) => boolean,
) => {
  const currentBridges = await readBridges(target);
  const isStillThere = (foundBridge: WdsPairDevice) =>
    currentBridges.some((bridge) => bridge.sn === foundBridge.sn && isStillRight(bridge, foundBridge));
  refuseIfMissing(freeBridgesOf(target).filter((foundBridge) => !isStillThere(foundBridge)));
};

const readUnfinishedProject = async ({ lnid }: NetworkRecord) =>
  (await readUnfinishedProjects()).find(({ networkId }) => networkId === lnid);

/** Throws if another user has finished the project since the bridges were found. */
const refuseFinished = async (newBridges: NewBridges) => {
  const unfinishedProject = (await readUnfinishedProject(newBridges.network)) ?? newBridges.begun;
  const { kestroPsd } = accessOf(newBridges);
  if (unfinishedProject && kestroPsd !== newBridges.deviceInfo.kestroPsd && isFinished(unfinishedProject, kestroPsd))
    refuseIfMissing(freeBridgesOf(newBridges));
};

/** Gives the bridges their project, then its password. */
const configure = async (target: NewBridges, name: string, password: string) => {
  const { lnid } = target.network;
  const serialNumbers = farthestFirst(target);
  for (const sn of serialNumbers) await setProjectOf(target, sn, lnid, name);
  await demandBridges(target, (currentBridge) => isIn(currentBridge, lnid));
  for (const sn of serialNumbers) await setPasswordOf(target, sn, password);
  await loginAnew(target, password);
};

/**
 * Undoes an unfinished project: its wireless bridges belong to no project again, and have their former password. Leaves
 * out bridges that another user has put into another project, and throws if he has finished this one. If a bridge
 * refuses, goes on with the others, then throws.
 */
export const doDeleteNetwork = async (newBridges: NewBridges): Promise<void> => {
  const { mainDeviceSn, kestroPassword: formerPassword = '', networkMgrPwd: newPassword } = newBridges.begun ?? {};
  // Each bridge may have the new password already, or still the former one.
  const passwords: Partial<NetworkRecord> = { kestroPassword: newPassword, triedPassword: formerPassword };
  const target = { ...newBridges, network: { ...newBridges.network, ...passwords } };
  const refusals: unknown[] = [];
  const noteRefusal = (error: unknown) => {
    if (error instanceof Unanswered || error instanceof Canceled) throw error;
    refusals.push(error);
  };
  const takenSns = (await readBridges(target))
    .filter((bridge) => isElsewhere(bridge, target.network))
    .map(({ sn }) => sn);
  await refuseFinished(newBridges);
  for (const sn of farthestFirst(target).filter((otherSn) => !takenSns.includes(otherSn))) {
    await setPasswordOf(target, sn, formerPassword).catch(noteRefusal);
    await setProjectOf(target, sn, '0', 'default').catch(noteRefusal);
  }
  if (refusals.length) throw refusals[0];
  await deleteUnfinishedProject(mainDeviceSn);
};

/** Returns all passwords that the earlier tries may have given to bridges. */
const passwordsOfAttempts = ({ formerPasswords = [], networkMgrPwd }: UnfinishedProject) => [
  ...new Set([...formerPasswords, networkMgrPwd]),
];

/**
 * Makes a project of the new wireless bridges, or finishes one that was begun with them. If a bridge refuses, undoes
 * the project and throws the reason, or `Unfinished` with that reason if it can't be undone.
 */
export const createNetAndConfig = async (
  newBridges: NewBridges,
  networkName: string,
  password: string,
): Promise<NetworkRecord> => {
  const { network, mgrwifiConfig } = newBridges;
  const { lnid } = network;
  const { sn = '', kestroPsd, wifiName: foundOn } = accessOf(newBridges);
  const earlierAttempt = await readUnfinishedProject(network);
  // If a bridge asks for a login again, it may have the password of this attempt or of the earlier one.
  const withPassword = (triedPassword?: string): NewBridges => ({
    ...newBridges,
    network: { ...network, triedPassword },
  });
  /** A bridge may belong to another project only if it did when it was found: that one was never finished. */
  const isStillFree = (currentBridge: WdsPairDevice, foundBridge: WdsPairDevice) =>
    !isElsewhere(currentBridge, network) || isIn(currentBridge, `${foundBridge.networkId}`);
  await demandBridges(withPassword(earlierAttempt?.networkMgrPwd), isStillFree);
  await refuseFinished(newBridges);
  const unfinishedProject: UnfinishedProject = {
    mainDeviceSn: sn,
    kestroPassword: kestroPsd,
    foundOn,
    ...earlierAttempt,
    networkId: lnid,
    networkName,
    networkMgrPwd: password,
    // The user may still change its name and password.
    isFixed: false,
    ...(earlierAttempt && { formerPasswords: passwordsOfAttempts(earlierAttempt) }),
  };
  // Stored before the bridges change, so that a later try can finish or undo it.
  await storeUnfinishedProject(unfinishedProject);
  const target = { ...withPassword(password), begun: unfinishedProject };
  try {
    await configure(target, networkName, password);
  } catch (error) {
    // If the user doesn't return to the bridges' Wi-Fi, the project is unfinished, too.
    if (error instanceof Unanswered || error instanceof Canceled) throw new Unfinished();
    await doDeleteNetwork(target).catch(() => {
      throw new Unfinished(reasonOf(error));
    });
    throw error;
  }
  const ssidList = [...(network.ssidList ?? []), ...sharedWifi(mgrwifiConfig)];
  const otherFields: Partial<NetworkRecord> = { ssidList, isAppCreate: true, createNetworkWay: 'local' };
  const record = await storeBridgeProject(lnid, networkName, accessOf(target), otherFields);
  await deleteUnfinishedProject(unfinishedProject.mainDeviceSn);
  return record;
};
