import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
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

// While a project is being created, the phone stores it as begun. If that breaks off, the user can finish it or take it back
// when he returns to the bridges.

/** Some bridges may already belong to the project, and have its password. */
export class Unfinished extends Error {
  constructor() {
    super(I18n.t('netBridgeMng.projectUnfinished'));
  }
}

/** Returns the found bridges that the project may take. */
const freeOf = ({ wdsList, network }: NewBridges) => bridgesOf(wdsList).filter((bridge) => isFree(bridge, network));

const readBridges = async (target: NewBridges) => bridgesOf((await atBridge(target, readBridgePairs)).wdsList);

/** A bridge may be out of reach after its change. Those behind it have been changed by then. */
const farthestFirst = (target: NewBridges) => {
  const { sn: reached } = accessOf(target);
  const distance = (bridge: WdsPairDevice) => (bridge.sn === reached ? 0 : isHead(bridge) ? 1 : 2);
  return freeOf(target)
    .sort((a, b) => distance(b) - distance(a))
    .map(({ sn }) => sn);
};

const putInto = (target: NewBridges, sn: string, lnid: string, name: string) =>
  writeOverLink(
    () => atBridge(target, (weburl, sid) => nbSetNetworkId(weburl, sid, lnid, name, null, true, sn)),
    async () => {
      const current = await atBridge(target, (weburl, sid) => nbGetNetworkId(weburl, sid, true, sn));
      return isIn(current, lnid) && current.networkName === name;
    },
  );

const tellPassword = (target: NewBridges, sn: string, password: string) =>
  givePassword((work) => atBridge(target, work), target.network, password, sn);

const refuseWithout = (missing: WdsPairDevice[]) => {
  const names = listed(missing.map(getPykDeviceHostName));
  if (names) throw new Error(I18n.t('netBridgeMng.noLongerFree', { names }));
};

/** Throws with the names of bridges that are gone or no longer fit: another user may have taken them. */
const demandBridges = async (
  target: NewBridges,
  isRight: (currentBridge: WdsPairDevice, foundBridge: WdsPairDevice) => boolean,
) => {
  const bridges = await readBridges(target);
  refuseWithout(
    freeOf(target).filter(
      (foundBridge) =>
        !bridges.some((currentBridge) => currentBridge.sn === foundBridge.sn && isRight(currentBridge, foundBridge)),
    ),
  );
};

const findNoted = async ({ lnid }: NetworkRecord) =>
  (await readUnfinishedProjects()).find(({ networkId }) => networkId === lnid);

/** Throws if another user has finished the project since the bridges were found. */
const refuseFinished = async (found: NewBridges) => {
  const unfinished = (await findNoted(found.network)) ?? found.begun;
  const { kestroPsd } = accessOf(found);
  if (unfinished && kestroPsd !== found.deviceInfo.kestroPsd && isFinished(unfinished, kestroPsd))
    refuseWithout(freeOf(found));
};

/** Gives the bridges their project, then its password. */
const configure = async (target: NewBridges, name: string, password: string) => {
  const { lnid } = target.network;
  const sns = farthestFirst(target);
  for (const sn of sns) await putInto(target, sn, lnid, name);
  await demandBridges(target, (currentBridge) => isIn(currentBridge, lnid));
  for (const sn of sns) await tellPassword(target, sn, password);
  await loginAnew(target, password);
};

/**
 * Takes an unfinished project back: its bridges belong to no project again, and have their former password. Leaves out those
 * that another user has taken meanwhile. If a bridge refuses, goes on with the others, then throws.
 */
export const doDeleteNetwork = async (found: NewBridges): Promise<void> => {
  const { mainDeviceSn, kestroPassword = '', networkMgrPwd } = found.begun ?? {};
  const passwords = { kestroPassword: networkMgrPwd, triedPassword: kestroPassword };
  const place = { ...found, network: { ...found.network, ...passwords } };
  const refusals: unknown[] = [];
  const noteRefusal = (error: unknown) => {
    if (error instanceof Unanswered || error instanceof Canceled) throw error;
    refusals.push(error);
  };
  const taken = (await readBridges(place)).filter((bridge) => isElsewhere(bridge, place.network)).map(({ sn }) => sn);
  await refuseFinished(found);
  for (const sn of farthestFirst(place).filter((one) => !taken.includes(one))) {
    await tellPassword(place, sn, kestroPassword).catch(noteRefusal);
    await putInto(place, sn, '0', 'default').catch(noteRefusal);
  }
  if (refusals.length) throw refusals[0];
  await deleteUnfinishedProject(mainDeviceSn);
};

/**
 * Makes a project of the new bridges, or finishes one that was begun with them. If a bridge refuses, takes the project back and
 * throws the reason, or `Unfinished` if that fails, too.
 */
export const createNetAndConfig = async (
  found: NewBridges,
  networkName: string,
  password: string,
): Promise<NetworkRecord> => {
  const { network, mgrwifiConfig } = found;
  const { lnid } = network;
  const { sn = '', kestroPsd, wifiName: foundOn } = accessOf(found);
  const before = await findNoted(network);
  // A new login may need the password of either attempt.
  const withPassword = (triedPassword?: string) => ({ ...found, network: { ...network, triedPassword } });
  await demandBridges(
    withPassword(before?.networkMgrPwd),
    (currentBridge, then) => !isElsewhere(currentBridge, network) || isIn(currentBridge, `${then.networkId}`),
  );
  await refuseFinished(found);
  const begun: UnfinishedProject = {
    mainDeviceSn: sn,
    kestroPassword: kestroPsd,
    foundOn,
    ...before,
    networkId: lnid,
    networkName,
    networkMgrPwd: password,
    isFixed: false,
    ...(before && { formerPasswords: [...new Set([...(before.formerPasswords ?? []), before.networkMgrPwd])] }),
  };
  await storeUnfinishedProject(begun);
  const place = { ...withPassword(password), begun };
  try {
    await configure(place, networkName, password);
  } catch (error) {
    // If the user doesn't return to the bridges' Wi-Fi, the project is unfinished, too.
    if (error instanceof Unanswered || error instanceof Canceled) throw new Unfinished();
    await doDeleteNetwork(place).catch(() => {
      throw new Unfinished();
    });
    throw error;
  }
  const ssidList = [...(network.ssidList ?? []), ...sharedWifi(mgrwifiConfig)];
  const more = { ssidList, isAppCreate: true, createNetworkWay: 'local' };
  const record = await storeBridgeProject(lnid, networkName, accessOf(place), more);
  await deleteUnfinishedProject(begun.mainDeviceSn);
  return record;
};
