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

type Grade = { name: string; color: string; rssiImg: ImageSourcePropType; level: 1 | 2 | 3 };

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

const grades: Record<'best' | 'good' | 'bad', [string, string, ImageSourcePropType, Grade['level']]> = {
  best: ['utils.A', Colors.success5, require('../../../src/images/devices/signalA.png'), 3],
  good: ['utils.B', Colors.warning5, require('../../../src/images/devices/signalB.png'), 2],
  bad: ['utils.C', Colors.danger5, require('../../../src/images/devices/signalC.png'), 1],
};

const levelOf = (rssi: number) => {
  if (!rssi || rssi < -72) return 'bad';
  return rssi < -65 ? 'good' : 'best';
};

/** The grade of a signal in dBm; 0 stands for none. */
export const getWirelessBridgQualityName = (rssi: number): Grade => {
  const [name, color, rssiImg, level] = grades[levelOf(rssi)];
  return { name: I18n.t(name), color, rssiImg, level };
};

/** What a device reports about its link, under the names that it uses. */
type LinkInfo = Record<string, string | number | undefined>;

/**
 * Converts what a wireless bridge reports about its radio link to what screens show. `root`: the device at the other
 * end.
 */
const linkOf = (info: LinkInfo, root: { serialNumber?: string; aliasName?: string } | undefined): BridgeLink => {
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

const isUp = (info: LinkInfo | undefined): info is LinkInfo => `${info?.connStatus}` === '1';

/** By serial number. Devices without a link are left out. */
type Links = Map<string, BridgeLink>;

/**
 * Asks each wireless bridge that is connected to the main device for the quality of its radio link. Returns the links
 * that are up, by serial number.
 */
const readOnSite = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<Links> => {
  const { success, msg, staList = [] } = await getWirelessRepeater(network);
  if (!success) throw new Error(msg);
  const plainMac = (mac: string | undefined) => formatMac(mac ?? '').toLowerCase();
  // The `sn` of an entry is that of the device at the other end of the link.
  const repeaters = new Map(staList.map((client): [string, { sn?: string }] => [plainMac(client.mac), client]));
  const { host, sid } = mainDevice(network);
  const links: Links = new Map();
  const addLink = async ({ serialNumber, localIp, mac, g2Bssid, g5Bssid }: DeviceRecord) => {
    const repeater = [mac, g2Bssid, g5Bssid].map((ownMac) => ownMac && repeaters.get(plainMac(ownMac))).find(Boolean);
    if (!repeater || !localIp) return;
    const { data: info } = await kestroGetWirelessBridgeQuality(sid, localIp, host);
    const root = devices.find((device) => device.serialNumber === repeater.sn) ?? { serialNumber: repeater.sn };
    if (isUp(info)) links.set(serialNumber, linkOf(info, root));
  };
  await Promise.all(devices.map(addLink));
  return links;
};

/** Pairs the serial number of every device in the tree with the device above it. */
const withParents = (node: TopoNode): [string | undefined, TopoNode][] =>
  (node.children ?? []).flatMap((child) => [[child.deviceSn, node], ...withParents(child)]);

/**
 * Asks each wireless bridge that is online for the quality of its radio link, through the cloud. Returns the links that
 * are up, by serial number.
 */
const readThroughCloud = async (network: NetworkRecord, devices: DeviceRecord[]): Promise<Links> => {
  const links: Links = new Map();
  const bridges = devices.filter(({ devMode, onlineStatus }) => devMode === 'wirelessBridge' && onlineStatus === 'ON');
  if (!bridges.length || !network.nimboGroupId) return links;
  const { nimboGroupId } = network;
  const tree = callInTenant(network, () => getRealTopoDataCloud(nimboGroupId));
  const parents = tree.then((reply) => new Map(reply.success && reply.data ? withParents(reply.data) : []));
  const addLink = async ({ serialNumber }: DeviceRecord) => {
    const echoes = await withTenant(network, () => webcliSendCommand([serialNumber], ['dev_sta get -m apcliInfo']));
    if (!Array.isArray(echoes)) throw new Error(echoes.msg);
    const info: LinkInfo | undefined = echoes[0]?.cliResponseList?.[0]?.rsp;
    const root = (await parents).get(serialNumber);
    if (isUp(info)) {
      links.set(serialNumber, linkOf(info, root && { serialNumber: root.deviceSn, aliasName: root.name }));
    }
  };
  await Promise.all(bridges.map(addLink));
  return links;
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
    const links = await (fromNimbo ? readThroughCloud : readOnSite)(network, devices);
    return { code: 0, deviceList: devices.map((device) => ({ ...device, ...links.get(device.serialNumber) })) };
  } catch (error) {
    console.log('the wireless links could not be read', error);
    return { code: -1, deviceList: devices };
  }
};
