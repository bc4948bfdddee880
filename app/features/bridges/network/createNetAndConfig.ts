import { accepted, Unanswered } from '#/core/accepted';
import { Canceled } from '#/core/Canceled';
import { surely } from '#/core/surely';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { forgetBegun, keepBegun, readBegun } from '#/model/create/begun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbGetNetworkId, nbSetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { isIn } from '../access/belonging';
import { getPykDeviceHostName, isHead } from '../access/bridgeNames';
import { accessOf, atBridge } from '../access/bridgeSession';
import { loginAnew } from '../access/newPassword';
import { writeOverLink } from '../device/writeOverLink';
import type { NewBridges } from '../routes';
import { storeProject } from './bridgeProject';
import { isFree } from './examineBridge';
import { bridgesOf, sharedWifi } from './loadBridges';

// From the first bridge that is told to the last one that has its password, the phone notes the project as begun. Whoever
// comes back to the bridges finishes it or takes it back.

/** Some bridges may belong to the project, and have its password. */
export class Unfinished extends Error {
  constructor() {
    super(I18n.t('netBridgeMng.projectUnfinished'));
  }
}

const freeOf = ({ wdsList }: Pick<NewBridges, 'wdsList'>, { network }: NewBridges) =>
  bridgesOf(wdsList).filter((one) => isFree(one, network));

/** The farthest first: whoever can be reached no longer stands in nobody's way. */
const inTurn = (place: NewBridges) => {
  const { sn: reached } = accessOf(place);
  const distance = (bridge: WdsPairDevice) => (bridge.sn === reached ? 0 : isHead(bridge) ? 1 : 2);
  return freeOf(place, place)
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

/** A bridge may end its sessions before it has answered: it is told once more, with whichever password it takes by then. */
const givePassword = async (place: NewBridges, sn: string, newPassword: string) => {
  const { lnid } = place.network;
  const write = () =>
    accepted(atBridge(place, (weburl, sid) => nbSetWebPassword(weburl, sid, true, { lnid, newPassword }, sn)));
  await write().catch((error) => {
    if (!(error instanceof Unanswered)) throw error;
    return write();
  });
};

/** Tells the bridges their project, then its password. */
const configure = async (place: NewBridges, name: string, password: string) => {
  const { lnid } = place.network;
  const sns = inTurn(place);
  for (const sn of sns) await putInto(place, sn, lnid, name);
  const { wdsList } = await atBridge(place, readBridgePairs);
  const joined = bridgesOf(wdsList).filter((one) => isIn(one, lnid));
  if (joined.length < sns.length) throw new Error(I18n.t('netBridgeMng.someDidNotJoin'));
  for (const sn of sns) await givePassword(place, sn, password);
  await surely(() => accepted(loginAnew(place, password)));
};

/**
 * Takes a project back that is not finished: its bridges belong to none again, and have the password with which they were
 * found. Fails when some can't be told; the others are let go all the same.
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
  for (const sn of inTurn(place)) {
    await givePassword(place, sn, kestroPassword).catch(noteRefusal);
    await putInto(place, sn, '0', 'default').catch(noteRefusal);
  }
  if (refusals.length) throw refusals[0];
  await forgetBegun(mainDeviceSn);
};

/** Fails when a colleague has taken some of the bridges since they were found, or one is gone. */
const refuseUnlessFree = async (place: NewBridges) => {
  const free = freeOf(await atBridge(place, readBridgePairs), place);
  const missing = freeOf(place, place).filter((bridge) => !free.some((one) => one.sn === bridge.sn));
  if (missing.length) {
    const names = listed(missing.map(getPykDeviceHostName));
    throw new Error(I18n.t('netBridgeMng.noLongerFree', { names }));
  }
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
  await refuseUnlessFree(found);
  const before = (await readBegun()).find(({ networkId }) => networkId === lnid);
  const begun = {
    ...{ mainDeviceSn: sn, kestroPassword: kestroPsd, foundOn, ...before },
    ...{ networkId: lnid, networkName, networkMgrPwd: password, isFixed: false },
  };
  await keepBegun(begun);
  // Whoever has to sign in again from here on may need either.
  const place = { ...found, begun, network: { ...network, triedPassword: password } };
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
  const record = await storeProject(lnid, networkName, accessOf(place), more);
  await forgetBegun(begun.mainDeviceSn);
  return record;
};
