import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { checkTolvarPorductByOui, formatMac } from '#/core/helpers/mac';
import type { StopFlag } from '#/core/helpers/time';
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

const readManagedMacs = async ({ item: { ip = '', kestroUserToken = '' } }: SwitchInUse): Promise<FepMac[]> => {
  const found: FepMac[] = [];
  for (let index = 1; index <= MAX_PAGES; index++) {
    const { success, data = [], total = 0 } = await getMacListFep(ip, kestroUserToken, { index, size: PAGE_SIZE });
    if (!success) throw new Error('the addresses behind the ports could not be read');
    found.push(...data);
    if (!data.length || found.length >= total) break;
  }
  return found;
};

/** Returns the ports of the group with this number. */
const membersOf = ({ groups }: Panel, group?: number) =>
  groups.find(({ aggregateport }) => Number(aggregateport) === group)?.lpid.map(Number) ?? [];

const readMacs = async (device: SwitchInUse, panel: Panel, stopFlag: StopFlag): Promise<MacLocation[]> => {
  const { item, fromNimbo, isLoq } = device;
  if (fromNimbo) {
    await collectMacs(device, stopFlag);
    // The page has closed meanwhile.
    if (stopFlag.stop) return [];
    const { data } = await ensureSuccess(ofCloud(device, () => getMacinfo(item.serialNumber)));
    const ports = portObjChangeToArray(panel.slots);
    return (data ?? []).map(({ dstMac, dstInterface }) => {
      const group = /^lag\D*(\d+)/.exec(dstInterface)?.[1];
      const interfacePorts = ports.filter(({ alias }) => alias === dstInterface).map(({ port }) => port);
      return { mac: dstMac, ports: group ? membersOf(panel, Number(group)) : interfacePorts };
    });
  }
  if (isLoq) {
    const { data } = await ensureSuccess(loqGetMacListAll(item.ip ?? '', item.kestroUserToken ?? ''));
    return (data ?? []).map(({ mac, port }) => ({ mac, ports: [Number(port) - 1] }));
  }
  return (await readManagedMacs(device)).map(({ mac, l }) => {
    const group = panel.groupPorts.find(({ port }) => port === l);
    return { mac, ports: group ? membersOf(panel, group.aggregate_port) : l === undefined ? [] : [l] };
  });
};

/** Reads which devices of the network are connected to the ports. The port of the gateway is the uplink. */
export const readLinks: Step = async (device, panel, stopFlag) => {
  const { network, fromNimbo, isLoq } = device;
  const [{ deviceList: devices = [] }, locations] = await Promise.all([
    getDevicesList(network, fromNimbo),
    readMacs(device, panel, stopFlag),
  ]);
  const isWhole = fromNimbo || isLoq || locations.length < PAGE_SIZE * MAX_PAGES;
  // An empty list means that nothing is connected. Without one, that isn't known.
  const links = byPort(
    portObjChangeToArray(panel.slots),
    ({ port }) => port,
    (): Partial<SwitchPort> => (isWhole ? { linkDevMacArray: [], linkDevArray: [] } : {}),
  );
  for (const { mac, ports } of locations.filter(({ mac }) => checkTolvarPorductByOui(mac))) {
    const address = formatMac(mac).toUpperCase();
    const linkedDevices = devices.filter(
      (otherDevice) => otherDevice.mac && formatMac(otherDevice.mac).toUpperCase() === address,
    );
    const isWayOut = linkedDevices.some(({ productType }) => productType === 'VU' || productType === 'VUX');
    for (const port of ports) {
      const { linkDevMacArray = [], linkDevArray = [], ...known } = links[port] ?? {};
      links[port] = {
        ...known,
        linkDevMacArray: [...new Set([...linkDevMacArray, mac])],
        linkDevArray: [...new Set([...linkDevArray, ...linkedDevices])],
        ...(isWayOut && { uplink: true, isUplink: 'true' }),
      };
    }
  }
  return { devices, links };
};
