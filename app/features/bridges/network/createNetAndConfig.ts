import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbSetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { messageOf } from '#/services/device/DeviceError';
import { isIn } from '../access/belonging';
import { getPykDeviceHostName, isHead } from '../access/bridgeNames';
import { accessOf, atBridge } from '../access/bridgeSession';
import { loginAnew } from '../access/newPassword';
import type { NewBridges } from '../routes';
import { beginProject, doDeleteNetwork, pushProject } from './bridgeProject';
import { isFree } from './examineBridge';
import { bridgesOf, sharedWifi } from './loadBridges';

/** The farthest first: whoever can be reached no longer stands in nobody's way. */
const farthestFirst = (bridges: WdsPairDevice[], reached?: string) => {
  const distance = (bridge: WdsPairDevice) => (bridge.sn === reached ? 0 : isHead(bridge) ? 1 : 2);
  return [...bridges].sort((a, b) => distance(b) - distance(a)).map(({ sn }) => sn);
};

/** Tells the bridges their project, then its password. */
const configure = async (place: NewBridges, sns: string[], name: string, password: string) => {
  const { network } = place;
  const { lnid } = network;
  for (const sn of sns) {
    await atBridge(place, (weburl, sid) => nbSetNetworkId(weburl, sid, lnid, name, null, true, sn));
  }
  const { wdsList } = await atBridge(place, readBridgePairs);
  const joined = bridgesOf(wdsList).filter((one) => isIn(one, lnid));
  if (joined.length < sns.length) throw new Error(I18n.t('netBridgeMng.someDidNotJoin'));
  // Who has to sign in again from here on may need either.
  await keepOnRecord(network, { triedPassword: password }, true);
  for (const sn of sns) {
    const isLast = sn === sns.at(-1);
    const write = atBridge(place, (weburl, sid) =>
      nbSetWebPassword(weburl, sid, true, { lnid, newPassword: password }, sn),
    );
    // Its answer may be lost with the session; the login tells.
    await write.catch((error) => {
      if (!isLast) throw error;
      console.log('the last password had no answer:', messageOf(error));
    });
  }
  await loginAnew(place, password);
};

/** Lets the bridges go again, as far as they can be reached. */
const release = async (place: NewBridges, sns: string[], password: string) => {
  const tell = async (sn: string, write: (weburl: string, sid: string) => Promise<unknown>) => {
    try {
      await atBridge(place, write);
    } catch (error) {
      console.log(`bridge ${sn} still holds what it was told:`, messageOf(error));
    }
  };
  for (const sn of sns) {
    await tell(sn, (weburl, sid) => nbSetNetworkId(weburl, sid, '0', 'default', null, true, sn));
  }
  for (const sn of sns) {
    await tell(sn, (weburl, sid) => nbSetWebPassword(weburl, sid, true, { newPassword: password }, sn));
  }
};

/** The bridges that were found. Fails when a colleague has taken some of them since, or one is gone. */
const stillFree = async (place: NewBridges): Promise<WdsPairDevice[]> => {
  const { sn } = accessOf(place);
  const { wdsList } = await atBridge(place, readBridgePairs);
  const free = bridgesOf(wdsList).filter((one) => isFree(one, sn));
  const found = bridgesOf(place.wdsList).filter((one) => isFree(one, sn));
  const missing = found.filter((bridge) => !free.some((one) => one.sn === bridge.sn));
  if (missing.length) {
    const names = listed(missing.map(getPykDeviceHostName));
    throw new Error(I18n.t('netBridgeMng.noLongerFree', { names }));
  }
  return found;
};

/**
 * Makes the new bridges a project. When they can't all be told, nothing is left of it, and this fails with the reason.
 */
export const createNetAndConfig = async (place: NewBridges, name: string, password: string): Promise<NetworkRecord> => {
  const { network, mgrwifiConfig } = place;
  const { sn = '', kestroPsd = '' } = accessOf(place);
  const ssidList = [...(network.ssidList ?? []), ...sharedWifi(mgrwifiConfig)];
  const sns = farthestFirst(await stillFree(place), sn);
  const record = await beginProject({ lnid: network.lnid, ssidList }, name, accessOf(place));
  const own = { ...place, network: record };
  try {
    await configure(own, sns, name, password);
  } catch (error) {
    await release(own, sns, kestroPsd);
    await doDeleteNetwork(record);
    throw error;
  }
  await keepOnRecord(record, { kestroPassword: password, triedPassword: undefined }, true);
  pushProject(record);
  return record;
};
