import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isListedInCloud } from '#/model/devices/isListedInCloud';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { learnId } from '#/model/onSite/learnId';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type BridgeNetworkId,
  type MgrWireless,
  nbGetMgrWireless,
  nbGetNetworkId,
} from '#/services/device/bridges/bridgeDocuments';
import { hasNoList, readBridgePairs } from '#/services/device/bridges/bridgePairs';
import {
  getWifiName,
  isBridgeWifi,
  type WdsPairDevice,
  type WdsPairEntry,
} from '#/services/device/bridges/bridgeRecords';
import { errorMessage, withMessage } from '#/services/device/DeviceError';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { Ssid } from '#/services/device/wireless';
import type { BridgeTarget } from '../access/BridgeAccess';
import { isIn, isWithoutNetwork } from '../access/belonging';
import { accessOf, atBridge } from '../access/bridgeSession';
import { passwordToKeep } from '../access/newPassword';

/** The connected bridge can't answer for this network: the phone has to join another one's Wi-Fi. */
export class OtherBridge extends Error {}

export type BridgesOfNetwork = {
  pairs: WdsPairEntry[];
  totalNum: number;
  /** No link is weak, and no bridge alone. */
  isNormal: boolean;
  /** The connected bridge belongs to no network yet. */
  isNew: boolean;
  /** Serial numbers of the bridges that belong to no network. */
  newSnList: string[];
  /** Serial number of a bridge of this network, which can take in the new ones. */
  targetSn?: string;
};

export const bridgesOf = (pairs: WdsPairEntry[]): WdsPairDevice[] =>
  pairs.flatMap(({ list_pair }) => list_pair.deviceList);

/** Returns the note that these bridges belong to other projects. */
export const othersStay = (otherBridges: WdsPairDevice[]) =>
  I18n.t('netBridgeMng.othersStay', { name: listed([...new Set(otherBridges.map((bridge) => bridge.networkName))]) });

/** Reads the pairs that a bridge lists. If it has no list, the error says what may help. */
const listPairs: typeof readBridgePairs = (...args) =>
  readBridgePairs(...args).catch((error) => {
    if (!hasNoList(error)) throw error;
    throw withMessage(`${error.message}\n${I18n.t('netBridgeMng.makeSureBridge')}`, error);
  });

/** Whether a bridge of the network may be behind a Wi-Fi. */
export const isWifiOf = ({ ssidList }: NetworkRecord, ssid: string) =>
  isBridgeWifi(ssid) || !!ssidList?.some(({ ssidName }) => ssidName === ssid);

/** The Wi-Fi that bridges share, unless it is off. */
export const sharedWifi = ({ ssidList = [] }: Partial<MgrWireless> = {}): Ssid[] =>
  ssidList.slice(0, 1).flatMap(({ enable, ssidName }) => (`${enable}` === 'true' ? [{ ssidName }] : []));

/** Reads the shared Wi-Fi, or returns what was known of it if that fails. */
const readSharedWifi = async (target: BridgeTarget, knownSsids: Ssid[] = []): Promise<Ssid[]> => {
  try {
    return sharedWifi(await atBridge(target, (weburl, sid) => nbGetMgrWireless(weburl, sid, true)));
  } catch (error) {
    console.log('the Wi-Fi of the bridges is unread:', errorMessage(error));
    return knownSsids.filter(({ ssidName }) => !isBridgeWifi(ssidName));
  }
};

/** Returns how the bridges were reached, without secrets, for the project list and the notices. */
const accessToKeep = (target: BridgeTarget): NetworkRecord['deviceInfo'] => {
  const { kestroPsd: _password, tunnelInfo: _tunnel, ...access } = accessOf(target);
  return access;
};

/** Throws unless the bridge that the phone has reached belongs to the network. */
const demandOwnBridge = async (target: BridgeTarget, reportedId: BridgeNetworkId) => {
  const { network, fromNimbo } = target;
  const id = networkIdOf(network);
  if (isIn(reportedId, id)) return;
  if (id !== network.lnid) {
    // The cloud leads to the network's own bridges. On site those of another one may have the same password.
    const isOwn = fromNimbo || (await isListedInCloud(network, accessOf(target).sn));
    if (isOwn) return;
    if (!id && isOwn === undefined) throw new Error(I18n.t('netBridgeMng.openInCloudOnce'));
  }
  throw new OtherBridge(I18n.t('netBridgeMng.connectCurrentProjectReleased', { name: reportedId.networkName }));
};

/**
 * Reads the wireless bridges that the connected one lists, and their links. Stores in the network's record what they
 * tell, unless the connected one is new. Throws `OtherBridge` if that one belongs to another network, or if it is new
 * and hears no bridge of this one. `isMixNet`: the network has other devices, too, so its Wi-Fis aren't replaced by
 * those of the bridges.
 */
export const loadBridges = async (target: BridgeTarget, isMixNet = false): Promise<BridgesOfNetwork> => {
  const { network, fromNimbo } = target;
  const networkInfo = await atBridge(target, (weburl, sid) => nbGetNetworkId(weburl, sid, true));
  const isNew = isWithoutNetwork(networkInfo);
  if (!isNew) await demandOwnBridge(target, networkInfo);
  await learnId(network, networkInfo);
  const { wdsList: pairs, totalNum } = await atBridge(target, (weburl, sid) =>
    // Through the cloud, the phone is connected to none of them.
    listPairs(weburl, sid, fromNimbo ? null : (accessOf(target).sn ?? null)),
  );
  const bridges = bridgesOf(pairs);
  const ownBridges = bridges.filter((bridge) => isIn(bridge, networkIdOf(network)));
  const result = {
    pairs,
    totalNum,
    isNew,
    isNormal: pairs.every(({ list_pair }) => list_pair.rssiQuality !== 'bad'),
    newSnList: bridges.filter(isWithoutNetwork).map(({ sn }) => sn),
    targetSn: ownBridges.at(-1)?.sn,
  };
  if (isNew) {
    if (!ownBridges.length) throw new OtherBridge(I18n.t('netBridgeMng.restartBridgeManagement'));
    return result;
  }
  const ssidList = !isMixNet && [
    ...ownBridges.map(({ mac }) => ({ ssidName: getWifiName(mac) })),
    ...(await readSharedWifi(target, network.ssidList)),
  ];
  const { kestroPsd } = accessOf(target);
  const changes: Partial<NetworkRecord> = {
    ...(kestroPsd && kestroPsd !== network.kestroPassword && passwordToKeep(network, kestroPsd)),
    ...(ssidList && ({ ssidList, isBridgeProject: true } satisfies Partial<NetworkRecord>)),
    deviceInfo: { ...accessToKeep(target), networkInfo },
    onlineBridge: totalNum,
    totalBridge: totalNum,
    offlineBridge: 0,
  };
  await keepOnRecord(network, changes, true);
  return result;
};

/** Returns the bridges that have lost their link: only the cloud still knows them. Throws if it refuses. */
export const findLostBridges = async ({ network, fromNimbo }: BridgeTarget): Promise<DeviceRecord[]> => {
  if (!network.nimboGroupId || !store.getState().app.nimboAuth) return [];
  const filter: DeviceListQuery = { productType: 'PYK', status: 'OFF' };
  const { success, code = 0, msg, deviceList } = await getDevicesList(network, true, filter);
  if (!success) {
    // A bridge's Wi-Fi often has no Internet, so there it is no error if the cloud doesn't answer.
    if (fromNimbo || code > 0) throw new Error(msg);
    return [];
  }
  return deviceList;
};
