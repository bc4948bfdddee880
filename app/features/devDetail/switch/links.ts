import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { checkTolvarPorductByOui, formatMac } from '#/core/helpers/mac';
import type { StopFlag } from '#/core/helpers/time';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { getMacinfo } from '#/services/switch/cloud/macs';
import { loqGetMacListAll } from '#/services/switch/loq/loqPorts';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { type FepMac, getMacListFep } from '#/services/switch/webApi/switchReads';
import { collectMacs } from './collect';
import type { Panel } from './readPanel';
import { byPort, type Step } from './step';
import { ofCloud, type SwitchInUse } from './switchInUse';

/** A MAC and the ports at which the switch sees it. */
type MacLocation = { mac: string; ports: number[] };

const PAGE_SIZE = 50;
const MAX_PAGES = 10;

/** Reads all MACs that a managed switch knows on site. */
const readMacPages = async ({ item: { ip = '', kestroUserToken = '' } }: SwitchInUse): Promise<FepMac[]> => {
  const macs: FepMac[] = [];
  for (let index = 1; index <= MAX_PAGES; index++) {
    const { success, data = [], total = 0 } = await getMacListFep(ip, kestroUserToken, { index, size: PAGE_SIZE });
    if (!success) throw new Error('the addresses behind the ports could not be read');
    macs.push(...data);
    if (!data.length || macs.length >= total) break;
  }
  return macs;
};

/** Returns the ports of the group with this number. */
const membersOf = ({ groups }: Panel, group?: number) =>
  groups.find(({ aggregateport }) => Number(aggregateport) === group)?.lpid.map(Number) ?? [];

/**
 * Has the cloud read at which ports the switch sees which MACs, and returns that. Returns [] if the page has closed
 * meanwhile. Throws if they can't be read.
 */
const readMacsInCloud = async (device: SwitchInUse, panel: Panel, stopFlag: StopFlag): Promise<MacLocation[]> => {
  await collectMacs(device, stopFlag);
  // The page has closed meanwhile.
  if (stopFlag.stop) return [];
  const { data } = await ensureSuccess(ofCloud(device, () => getMacinfo(device.item.serialNumber)));
  const allPorts = portObjChangeToArray(panel.slots);
  return (data ?? []).map(({ dstMac, dstInterface }) => {
    const group = /^lag\D*(\d+)/.exec(dstInterface)?.[1];
    const ports = group
      ? membersOf(panel, Number(group))
      : allPorts.filter(({ alias }) => alias === dstInterface).map(({ port }) => port);
    return { mac: dstMac, ports };
  });
};

const readSmartMacs = async ({ item }: SwitchInUse): Promise<MacLocation[]> => {
  const { data } = await ensureSuccess(loqGetMacListAll(item.ip ?? '', item.kestroUserToken ?? ''));
  return (data ?? []).map(({ mac, port }) => ({ mac, ports: [Number(port) - 1] }));
};

const readManagedMacs = async (device: SwitchInUse, panel: Panel): Promise<MacLocation[]> =>
  (await readMacPages(device)).map(({ mac, l: portOrGroup }) => {
    const group = panel.groupPorts.find(({ port }) => port === portOrGroup);
    if (group) return { mac, ports: membersOf(panel, group.aggregate_port) };
    return { mac, ports: portOrGroup === undefined ? [] : [portOrGroup] };
  });

/** Reads at which ports the switch sees which MACs. */
const readMacs = (device: SwitchInUse, panel: Panel, stopFlag: StopFlag): Promise<MacLocation[]> => {
  if (device.fromNimbo) return readMacsInCloud(device, panel, stopFlag);
  return device.isLoq ? readSmartMacs(device) : readManagedMacs(device, panel);
};

const isGateway = ({ productType }: DeviceRecord) => productType === 'VU' || productType === 'VUX';

/**
 * Adds a MAC to what is known of a port, with the network's devices that have it. The port of the gateway is the
 * uplink.
 */
const withMac = (
  { linkDevMacArray = [], linkDevArray = [], ...otherFields }: Partial<SwitchPort>,
  mac: string,
  linkedDevices: DeviceRecord[],
): Partial<SwitchPort> => ({
  ...otherFields,
  linkDevMacArray: [...new Set([...linkDevMacArray, mac])],
  linkDevArray: [...new Set([...linkDevArray, ...linkedDevices])],
  ...(linkedDevices.some(isGateway) && { uplink: true, isUplink: 'true' }),
});

/**
 * Reads which devices of the network are connected to the ports, by their MACs. The port of the gateway becomes the
 * uplink. Throws if the MACs can't be read. `fromNimbo`: through the cloud, not on site. `isLoq`: the switch is a smart
 * one.
 */
export const readLinks: Step = async (device, panel, stopFlag) => {
  const { network, fromNimbo, isLoq } = device;
  const [{ deviceList: devices = [] }, locations] = await Promise.all([
    getDevicesList(network, fromNimbo),
    readMacs(device, panel, stopFlag),
  ]);
  // From a managed switch on site, only so many MACs are read.
  const isComplete = fromNimbo || isLoq || locations.length < PAGE_SIZE * MAX_PAGES;
  // An empty list means that nothing is connected. Without one, that isn't known.
  const links = byPort(
    portObjChangeToArray(panel.slots),
    ({ port }) => port,
    (): Partial<SwitchPort> => (isComplete ? { linkDevMacArray: [], linkDevArray: [] } : {}),
  );
  const hasMac = (otherDevice: DeviceRecord, mac: string) =>
    !!otherDevice.mac && formatMac(otherDevice.mac).toUpperCase() === formatMac(mac).toUpperCase();
  for (const { mac, ports } of locations) {
    // Only devices of this maker are listed.
    if (!checkTolvarPorductByOui(mac)) continue;
    const linkedDevices = devices.filter((otherDevice) => hasMac(otherDevice, mac));
    for (const port of ports) links[port] = withMac(links[port] ?? {}, mac, linkedDevices);
  }
  return { devices, links };
};
