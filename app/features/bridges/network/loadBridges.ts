import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { beforeAsking, keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type MgrWireless, nbGetMgrWireless, nbGetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { hasNoList, readBridgePairs } from '#/services/device/bridges/bridgePairs';
import {
  getWifiName,
  isBridgeWifi,
  type WdsPairDevice,
  type WdsPairEntry,
} from '#/services/device/bridges/bridgeRecords';
import { messageOf, reworded } from '#/services/device/DeviceError';
import type { Ssid } from '#/services/device/wireless';
import type { BridgePlace } from '../access/BridgeAccess';
import { isElsewhere, isIn, isWithoutNetwork } from '../access/belonging';
import { accessOf, atBridge } from '../access/bridgeSession';
import { passwordToKeep } from '../access/newPassword';

/** The phone is at a bridge that can't speak for this network: it has to join another one's Wi-Fi. */
export class OtherBridge extends Error {}

export type BridgesOfNetwork = {
  pairs: WdsPairEntry[];
  totalNum: number;
  /** No link is weak, and no bridge alone. */
  isNormal: boolean;
  /** The bridge that is reached belongs to no network yet. */
  isNew: boolean;
  /** Serial numbers: of the bridges that belong to none, and of one that belongs to this. */
  newSnList: string[];
  targetSn?: string;
};

/** All bridges of a list of pairs. */
export const bridgesOf = (pairs: WdsPairEntry[]): WdsPairDevice[] =>
  pairs.flatMap(({ list_pair }) => list_pair.deviceList);

/** Says of bridges in a list that they belong to other projects. */
export const othersStay = (others: WdsPairDevice[]) =>
  I18n.t('netBridgeMng.othersStay', { name: listed([...new Set(others.map((one) => one.networkName))]) });

/** The pairs that a bridge lists. Without a list it says what may help. */
const listPairs: typeof readBridgePairs = (...given) =>
  readBridgePairs(...given).catch((error) => {
    if (!hasNoList(error)) throw error;
    throw reworded(`${error.message}\n${I18n.t('netBridgeMng.makeSureBridge')}`, error);
  });

/** Whether a bridge of the network may be behind a Wi-Fi. */
export const isWifiOf = ({ ssidList }: NetworkRecord, ssid: string) =>
  isBridgeWifi(ssid) || !!ssidList?.some(({ ssidName }) => ssidName === ssid);

/** The Wi-Fi that bridges share, unless it is off. */
export const sharedWifi = ({ ssidList = [] }: Partial<MgrWireless> = {}): Ssid[] =>
  ssidList.slice(0, 1).flatMap(({ enable, ssidName }) => (`${enable}` === 'true' ? [{ ssidName }] : []));

/** The same as it is now; what was known of it when it can't be read now. */
const readSharedWifi = async (place: BridgePlace, known: Ssid[] = []): Promise<Ssid[]> => {
  try {
    return sharedWifi(await atBridge(place, (weburl, sid) => nbGetMgrWireless(weburl, sid, true)));
  } catch (error) {
    console.log('the Wi-Fi of the bridges is unread:', messageOf(error));
    return known.filter(({ ssidName }) => !isBridgeWifi(ssidName));
  }
};

/** How the bridges were reached, for the project list and the notices; secrets that others hold stay out. */
const accessToKeep = (place: BridgePlace): NetworkRecord['deviceInfo'] => {
  const { kestroPsd: _password, tunnelInfo: _tunnel, ...access } = accessOf(place);
  return access;
};

/** The bridges of a network by its pairs, which its record learns of. `isMixNet`: it has other devices, too. */
export const loadBridges = async (place: BridgePlace, isMixNet = false): Promise<BridgesOfNetwork> => {
  const { network, fromNimbo } = place;
  const { lnid } = network;
  const asked = beforeAsking();
  const networkInfo = await atBridge(place, (weburl, sid) => nbGetNetworkId(weburl, sid, true));
  const isNew = isWithoutNetwork(networkInfo);
  if (isElsewhere(networkInfo, network)) {
    throw new OtherBridge(I18n.t('netBridgeMng.connectCurrentProjectReleased', { name: networkInfo.networkName }));
  }
  const { wdsList: pairs, totalNum } = await atBridge(place, (weburl, sid) =>
    // Through the cloud the phone is at none of them.
    listPairs(weburl, sid, fromNimbo ? null : (accessOf(place).sn ?? null)),
  );
  const bridges = bridgesOf(pairs);
  const own = bridges.filter((one) => isIn(one, lnid));
  const found = {
    ...{ pairs, totalNum, isNew },
    isNormal: pairs.every(({ list_pair }) => list_pair.rssiQuality !== 'bad'),
    newSnList: bridges.filter(isWithoutNetwork).map(({ sn }) => sn),
    targetSn: own.at(-1)?.sn,
  };
  if (isNew) {
    if (!own.length) throw new OtherBridge(I18n.t('netBridgeMng.restartBridgeManagement'));
    return found;
  }
  const ssidList = !isMixNet && [
    ...own.map(({ mac }) => ({ ssidName: getWifiName(mac) })),
    ...(await readSharedWifi(place, network.ssidList)),
  ];
  const { kestroPsd } = accessOf(place);
  const learned = {
    ...(kestroPsd && kestroPsd !== network.kestroPassword && passwordToKeep(network, kestroPsd)),
    ...(ssidList && { ssidList, isBridgeProject: true }),
    deviceInfo: { ...accessToKeep(place), networkInfo },
    ...{ onlineBridge: totalNum, totalBridge: totalNum, offlineBridge: 0 },
  };
  await keepOnRecord(network, learned, true, asked);
  return found;
};

/** Who has lost its link is in no list of pairs; the cloud still knows it. Empty where the cloud doesn't tell. */
export const findLostBridges = async (network: NetworkRecord): Promise<DeviceRecord[]> => {
  if (!network.nimboGroupId || !store.getState().app.nimboAuth) return [];
  const { deviceList } = await getDevicesList(network, true, { productType: 'PYK', status: 'OFF' });
  return deviceList;
};
