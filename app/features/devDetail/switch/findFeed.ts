import { getDevicesList } from '#/model/devices/getDevicesList';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { callInTenant } from '#/services/cloud/tenants';
import { getRealTopoDataCloud, type TopoNode } from '#/services/cloud/topology';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { DevicePage } from '../common/devicePage';
import { readLinks } from './links';
import { readFromCloud } from './readPanel';
import { type SwitchInUse, switchInUse } from './switchInUse';

/** The switch that a device hangs on, and the port that gives it its power, if the switch tells. */
export type Feed = { host: SwitchInUse; port?: SwitchPort };

const parentOf = (node: TopoNode, sn: string): string | undefined => {
  for (const child of node.children ?? []) {
    const found = child.deviceSn === sn ? node.deviceSn : parentOf(child, sn);
    if (found) return found;
  }
  return undefined;
};

const findPort = async (host: SwitchInUse, sn: string): Promise<SwitchPort | undefined> => {
  const panel = await readFromCloud(host, () => {});
  const { links = {} } = await readLinks(host, panel, { stop: false });
  return portObjChangeToArray(panel.slots).find(
    ({ port, poeStatus }) =>
      poeStatus === 'On' && links[port]?.linkDevArray?.some(({ serialNumber }) => serialNumber === sn),
  );
};

/** Where the power of a device can be cut from afar. Nothing when it hangs on no switch that is online. */
export const findFeed = async ({ network, item }: Pick<DevicePage, 'network' | 'item'>): Promise<Feed | undefined> => {
  const { serialNumber: sn } = item;
  const { data: tree } = await callInTenant(network, () => getRealTopoDataCloud(network.nimboGroupId));
  const parent = tree && parentOf(tree, sn);
  const found = (await getDevicesList(network, true)).deviceList.find(
    ({ serialNumber, productType, onlineStatus }) =>
      serialNumber === parent && onlineStatus === 'ON' && /^(LOQ|FEP|SWITCH)$/.test(productType),
  );
  if (!found) return undefined;
  const isManaged = found.productType === 'SWITCH';
  const host = switchInUse({ network, item: found, fromNimbo: true }, isManaged);
  const port = await findPort(host, sn).catch(() => undefined);
  // Some managed switches tell the cloud nothing of their ports, and take no orders from it.
  return port || !isManaged ? { host, port } : undefined;
};
