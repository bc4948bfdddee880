import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { callInTenant } from '#/services/cloud/tenants';
import { getRealTopoDataCloud, type TopoNode } from '#/services/cloud/topology';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { DevicePage } from '../common/devicePage';
import { readLinks } from './links';
import { readFromCloud } from './readPanel';
import { type SwitchInUse, switchInUse } from './switchInUse';

type FeedTarget = Pick<DevicePage, 'network' | 'item'>;

/** The switch to which a device is connected, and the port that powers it, if the switch reports it. */
export type Feed = { host: SwitchInUse; port?: SwitchPort };

/** Returns the serial number of the device above this one in the tree. */
const parentSnOf = (node: TopoNode, sn: string): string | undefined => {
  for (const child of node.children ?? []) {
    const parentSn = child.deviceSn === sn ? node.deviceSn : parentSnOf(child, sn);
    if (parentSn) return parentSn;
  }
  return undefined;
};

/** Returns the device to which this one is connected. */
export const findParent = async ({ network, item }: FeedTarget): Promise<DeviceRecord | undefined> => {
  const tree = await callInTenant(network, () => getRealTopoDataCloud(network.nimboGroupId));
  if (!tree.success) throw new Error(tree.msg);
  const parentSn = tree.data && parentSnOf(tree.data, item.serialNumber);
  if (!parentSn) return undefined;
  const { success, msg, deviceList } = await getDevicesList(network, true);
  if (!success) throw new Error(msg);
  return deviceList.find(({ serialNumber }) => serialNumber === parentSn);
};

const isManaged = ({ productType }: { productType?: string }) => productType === 'SWITCH';

/** Returns the device as a switch, or undefined if it isn't one or is offline. */
const asSwitch = (network: DevicePage['network'], item?: DeviceRecord) =>
  item && isOnlineNow(item) && /^(LOQ|FEP|SWITCH)$/.test(item.productType)
    ? switchInUse({ network, item, fromNimbo: true }, isManaged(item))
    : undefined;

/** Returns the ports of a switch to which a device is connected. */
const findPorts = async (host: SwitchInUse, sn: string): Promise<SwitchPort[]> => {
  const panel = await readFromCloud(host, () => {});
  const { links = {} } = await readLinks(host, panel, { stop: false });
  return portObjChangeToArray(panel.slots).filter(({ port }) =>
    links[port]?.linkDevArray?.some(({ serialNumber }) => serialNumber === sn),
  );
};

/** Returns the port of `parent` to which a device is connected, if `parent` is a switch that reports it. */
export const findUplink = async (
  { network, item }: FeedTarget,
  parent?: DeviceRecord,
): Promise<SwitchPort | undefined> => {
  const host = asSwitch(network, parent);
  return host && (await findPorts(host, item.serialNumber))[0];
};

/** Returns where the cloud can cut a device's power, or undefined if it isn't connected to an online switch. */
export const findFeed = async (target: FeedTarget): Promise<Feed | undefined> => {
  const host = asSwitch(target.network, await findParent(target));
  if (!host) return undefined;
  const ports = await findPorts(host, target.item.serialNumber).catch(() => []);
  const port = ports.find(({ poeStatus }) => poeStatus === 'On');
  // Some managed switches don't report their ports to the cloud, and take no commands from it.
  return port || !isManaged(host) ? { host, port } : undefined;
};
