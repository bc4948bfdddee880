import type { ImageSourcePropType } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { formatMac } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { getRealTopoDataCloud, type TopoNode } from '#/services/cloud/topology';
import { mainDevice } from '#/services/device/deviceNetwork';
import { kestroGetWirelessBridgeQuality } from '#/services/device/repeater';
import type { DeviceRecord } from './DeviceRecord';
import { getWirelessRepeater } from './localDevices';

type Grade = { name: string; color: string; rssiImg: ImageSourcePropType };

/** What a device reports about its wireless link. */
export type BridgeLink = {
  /** "1" while the link is up. */
  connStatus: string;
  bridgeQuality: Grade;
  bridgeData: {
    ssid: string;
    band: string;
    /** Bytes per second. */
    flowdown: number;
    flowup: number;
    /** Noise, in dBm. */
    channf: number;
    /** How much the channel is in use, in percent. */
    chutil: number;
    rssi: number;
    /** Mbps. */
    rxrate: number;
    /** How long the link has been up, in seconds. */
    assoctime: number;
  };
  rssi: number;
  /** When the device joined, in milliseconds. */
  createTime: number;
  /** The device at the other end, where it is known. */
  rootAp?: { aliasName: string; serialNumber: string };
};

const grades: Record<'best' | 'good' | 'bad', [string, string, ImageSourcePropType]> = {
  best: ['utils.A', Colors.success5, require('../../../src/images/devices/signalA.png')],
  good: ['utils.B', Colors.warning5, require('../../../src/images/devices/signalB.png')],
  bad: ['utils.C', Colors.danger5, require('../../../src/images/devices/signalC.png')],
};

/** The grade of a signal in dBm; 0 stands for none. */
export const getWirelessBridgQualityName = (rssi: number): Grade => {
  const [name, color, rssiImg] = grades[rssi && rssi >= -72 ? (rssi >= -65 ? 'best' : 'good') : 'bad'];
  return { name: I18n.t(name), color, rssiImg };
};

type Info = Record<string, string | number | undefined>;

const linkOf = (info: Info, root: { serialNumber?: string; aliasName?: string } | undefined): BridgeLink => {
  const number = (name: string) => Number(info[name]) || 0;
  const rssi = number('rssi');
  const assoctime = number('assoctime');
  return {
    connStatus: `${info.connStatus ?? ''}`,
    bridgeQuality: getWirelessBridgQualityName(rssi),
    bridgeData: {
      ssid: `${info.ssid ?? ''}`,
      band: `${info.band ?? ''}`,
      flowdown: number('flowdown'),
      flowup: number('flowup'),
      channf: number('channf'),
      chutil: number('chutil'),
      rssi,
      rxrate: number('rxrate'),
      assoctime,
    },
    rssi,
    createTime: Date.now() - assoctime * 1000,
    rootAp: root?.serialNumber ? { aliasName: root.aliasName ?? '', serialNumber: root.serialNumber } : undefined,
  };
};

const isUp = (info: Info | undefined): info is Info => `${info?.connStatus}` === '1';

type Entry = [serialNumber: string, link: BridgeLink];
const NO_LINK: Entry[] = [];

const readLocal = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<Entry[]> => {
  const { success, msg, staList = [] } = await getWirelessRepeater(network);
  if (!success) throw new Error(msg);
  const plain = (mac: string | undefined) => formatMac(mac ?? '').toLowerCase();
  const repeaters = new Map(staList.map((each): [string, { sn?: string }] => [plain(each.mac), each]));
  const { host, sid } = mainDevice(network);
  const read = async ({ serialNumber: sn, localIp, mac, g2Bssid, g5Bssid }: DeviceRecord): Promise<Entry[]> => {
    const repeater = [mac, g2Bssid, g5Bssid].map((each) => each && repeaters.get(plain(each))).find(Boolean);
    const { data: info } = repeater && localIp ? await kestroGetWirelessBridgeQuality(sid, localIp, host) : {};
    const { sn: serialNumber } = repeater || {};
    const root = devices.find((device) => device.serialNumber === serialNumber) ?? { serialNumber };
    return isUp(info) ? [[sn, linkOf(info, root)]] : NO_LINK;
  };
  return (await Promise.all(devices.map(read))).flat();
};

/** Pairs the serial number of every device in the tree with the device above it. */
const withParents = (node: TopoNode): [string | undefined, TopoNode][] =>
  (node.children ?? []).flatMap((child) => [[child.deviceSn, node], ...withParents(child)]);

const readRemote = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<Entry[]> => {
  const bridges = devices.filter(({ devMode, onlineStatus }) => devMode === 'wirelessBridge' && onlineStatus === 'ON');
  if (!bridges.length || !network.nimboGroupId) return NO_LINK;
  const { nimboGroupId } = network;
  const tree = callInTenant(network, () => getRealTopoDataCloud(nimboGroupId));
  const parents = tree.then((reply) => new Map(reply.success && reply.data ? withParents(reply.data) : []));
  const read = async ({ serialNumber }: DeviceRecord): Promise<Entry[]> => {
    const echoes = await withTenant(network, () => webcliSendCommand([serialNumber], ['dev_sta get -m apcliInfo']));
    if (!Array.isArray(echoes)) throw new Error(echoes.msg);
    const info: Info | undefined = echoes[0]?.cliResponseList?.[0]?.rsp;
    const root = (await parents).get(serialNumber);
    return isUp(info)
      ? [[serialNumber, linkOf(info, root && { serialNumber: root.deviceSn, aliasName: root.name })]]
      : NO_LINK;
  };
  return (await Promise.all(bridges.map(read))).flat();
};

/**
 * Adds the quality of their link to the devices that are connected by radio. Returns all devices in the same order. A
 * `code` other than 0 says that the links could not be read.
 */
export const getWirelessBridgeQuality = async (
  network: NetworkRecord,
  devices: DeviceRecord[],
  fromNimbo: boolean,
): Promise<{ code: number; deviceList: (DeviceRecord & Partial<BridgeLink>)[] }> => {
  try {
    const links = new Map(await (fromNimbo ? readRemote : readLocal)(network, devices));
    return { code: 0, deviceList: devices.map((device) => ({ ...device, ...links.get(device.serialNumber) })) };
  } catch (error) {
    console.log('the wireless links could not be read', error);
    return { code: -1, deviceList: devices };
  }
};
