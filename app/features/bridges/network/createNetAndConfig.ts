import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { forgetBegun, keepBegun, readBegun } from '#/model/create/begun';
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

// From the first bridge that is told to the last one that has its password, the phone notes the project as begun. Whoever
// comes back to the bridges finishes it or takes it back.

/** Some bridges may belong to the project, and have its password. */
export class Unfinished extends Error {
  constructor() {
    super(I18n.t('netBridgeMng.projectUnfinished'));
  }
}

/** Those that were found and may be taken. */
const freeOf = ({ wdsList, network }: NewBridges) => bridgesOf(wdsList).filter((one) => isFree(one, network));

const readBridges = async (place: NewBridges) => bridgesOf((await atBridge(place, readBridgePairs)).wdsList);

/** The farthest first: whoever can be reached no longer stands in nobody's way. */
const farthestFirst = (place: NewBridges) => {
  const { sn: reached } = accessOf(place);
  const distance = (bridge: WdsPairDevice) => (bridge.sn === reached ? 0 : isHead(bridge) ? 1 : 2);
  return freeOf(place)
    .sort((a, b) => distance(b) - distance(a))
    .map(({ sn }) => sn);
};

const putInto = (place: NewBridges, sn: string, lnid: string, name: string) =>
  writeOverLink(
    () => atBridge(place, (weburl, sid) => nbSetNetworkId(weburl, sid, lnid, name, null, true, sn)),
    async () => {
      const now = await atBridge(place, (weburl, sid) => nbGetNetworkId(weburl, sid, true, sn));
      return isIn(now, lnid) && now.networkName === name;
    },
  );

const tellPassword = (place: NewBridges, sn: string, password: string) =>
  givePassword((work) => atBridge(place, work), place.network, password, sn);

const refuseWithout = (missing: WdsPairDevice[]) => {
  const names = listed(missing.map(getPykDeviceHostName));
  if (names) throw new Error(I18n.t('netBridgeMng.noLongerFree', { names }));
};

/** Fails with the names of the bridges that are gone, or no longer as they have to be: a colleague may have taken them. */
const demandBridges = async (place: NewBridges, isRight: (now: WdsPairDevice, found: WdsPairDevice) => boolean) => {
  const bridges = await readBridges(place);
  refuseWithout(freeOf(place).filter((found) => !bridges.some((now) => now.sn === found.sn && isRight(now, found))));
};

const findNoted = async ({ lnid }: NetworkRecord) => (await readBegun()).find(({ networkId }) => networkId === lnid);

/** Somebody else may have finished since what was begun when the bridges were found. */
const refuseFinished = async (found: NewBridges) => {
  const begun = (await findNoted(found.network)) ?? found.begun;
  const { kestroPsd } = accessOf(found);
  if (begun && kestroPsd !== found.deviceInfo.kestroPsd && isFinished(begun, kestroPsd)) refuseWithout(freeOf(found));
};

/** Tells the bridges their project, then its password. */
const configure = async (place: NewBridges, name: string, password: string) => {
  const { lnid } = place.network;
  const sns = farthestFirst(place);
  for (const sn of sns) await putInto(place, sn, lnid, name);
  await demandBridges(place, (now) => isIn(now, lnid));
  for (const sn of sns) await tellPassword(place, sn, password);
  await loginAnew(place, password);
};

/**
 * Takes a project back that is not finished: its bridges belong to none again, and have the password with which they were
 * found. Those that a colleague has taken meanwhile stay his. Fails when some can't be told; the others are let go all the
 * same.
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
  const taken = (await readBridges(place)).filter((one) => isElsewhere(one, place.network)).map(({ sn }) => sn);
  await refuseFinished(found);
  for (const sn of farthestFirst(place).filter((one) => !taken.includes(one))) {
    await tellPassword(place, sn, kestroPassword).catch(noteRefusal);
    await putInto(place, sn, '0', 'default').catch(noteRefusal);
  }
  if (refusals.length) throw refusals[0];
  await forgetBegun(mainDeviceSn);
};

/**
 * Makes the new bridges a project, or finishes one that was begun with them. When a bridge refuses, nothing is left of it,
 * and this fails with the reason; as `Unfinished` when that can't be seen to either.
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
  // Whoever has to sign in again may need the password of either try.
  const withPassword = (triedPassword?: string) => ({ ...found, network: { ...network, triedPassword } });
  await demandBridges(
    withPassword(before?.networkMgrPwd),
    (now, then) => !isElsewhere(now, network) || isIn(now, `${then.networkId}`),
  );
  await refuseFinished(found);
  const begun = {
    ...{ mainDeviceSn: sn, kestroPassword: kestroPsd, foundOn, ...before },
    ...{ networkId: lnid, networkName, networkMgrPwd: password, isFixed: false },
    ...(before && { formerPasswords: [...new Set([...(before.formerPasswords ?? []), before.networkMgrPwd])] }),
  };
  await keepBegun(begun);
  const place = { ...withPassword(password), begun };
  try {
    await configure(place, networkName, password);
  } catch (error) {
    // Who doesn't come back to their Wi-Fi has left them half way, too.
    if (error instanceof Unanswered || error instanceof Canceled) throw new Unfinished();
    await doDeleteNetwork(place).catch(() => {
      throw new Unfinished();
    });
    throw error;
  }
  const ssidList = [...(network.ssidList ?? []), ...sharedWifi(mgrwifiConfig)];
  const more = { ssidList, isAppCreate: true, createNetworkWay: 'local' };
  const record = await storeBridgeProject(lnid, networkName, accessOf(place), more);
  await forgetBegun(begun.mainDeviceSn);
  return record;
};
