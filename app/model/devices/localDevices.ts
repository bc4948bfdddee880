import { routerAt } from '#/model/onSite/deviceAccess';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { errorMessage, isFinal } from '#/services/device/DeviceError';
import { _kestroDevList, fetchLoqDeviceListFromKestroUrl, getKestroStaList } from '#/services/device/deviceLists';
import { mainDevice, networkIdOf } from '#/services/device/deviceNetwork';
import { kovGetHostName } from '#/services/device/kov/system';
import { kestroNeighborUrl, type Neighbor } from '#/services/device/neighbors';
import type { DeviceList, DeviceListQuery } from './DeviceListQuery';
import type { DeviceRecord } from './DeviceRecord';
import { isWanted } from './deviceFilters';
import { formatDevice } from './formatDevice';
import { noteSwitches, silentDevices } from './silentDevices';

/** The main device doesn't support this list. */
const NO_SUCH_LIST = 1;
const SWITCHES_FAILED = 1001;
const NOT_FOUND = 1002;

type Neighbors = { code: number; msg: string; data: Neighbor[] };

/** Every device that the main device sees around it. */
const getNeighborList = async (host: string | undefined, token: string | undefined): Promise<Neighbors> => {
  try {
    const { neighbor = [] } = await kestroNeighborUrl(host, token);
    return { code: 0, msg: '', data: neighbor };
  } catch (error) {
    return { code: isFinal(error) ? NO_SUCH_LIST : NOT_FOUND, msg: errorMessage(error), data: [] };
  }
};

/** Returns the router's own name. The main device may know an older one. */
const readHostName = async ({ ip }: Neighbor, network: NetworkRecord): Promise<string | undefined> => {
  const sid = await openUnasked(network, ip, routerAt(ip).open).catch(() => undefined);
  return sid ? (await kovGetHostName(ip, sid)).data : undefined;
};

/** The network's routers of the command-line family, as the main device sees them. */
export const getNeighborKovDeviceInfo = async (
  network: NetworkRecord,
  token: string | undefined,
  lnid: string,
): Promise<Neighbors> => {
  const { data, ...answer } = await getNeighborList(network.mainDeviceUrl, token);
  const isRouter = ({ deviceType, networkId, software }: Neighbor) =>
    /^(?:QK-)?(?:KOV|VU)/i.test(deviceType) && `${networkId}` === lnid && software?.includes('KUMA');
  const [first, ...others] = data.filter(isRouter);
  if (!first) return { ...answer, data: [] };
  const hostName = await readHostName(first, network);
  return { ...answer, data: [hostName ? { ...first, hostName } : first, ...others] };
};

/** The smart switches that the main device sees: of one network, in one state, or a single one. */
export const getLoqDevicesListLocal = async (
  network: NetworkRecord,
  networkId?: string | null,
  status?: string | null,
  sn?: string | null,
  longTimeout = false,
): Promise<DeviceList> => {
  const { host, sid } = mainDevice(network);
  const read = await fetchLoqDeviceListFromKestroUrl(host, sid, networkId ?? undefined, undefined, longTimeout);
  if (!read.loqData) {
    return { code: read.code === 1 ? NO_SUCH_LIST : SWITCHES_FAILED, msg: read.msg, deviceList: [] };
  }
  const deviceList = read.loqData.map((item) => ({
    ...item,
    onlineStatus: 'ON',
    localIp: item.ip,
    productClass: item.deviceType,
    productType: 'LOQ',
    commonType: 'SWITCH',
    softwareVersion: item.software,
    aliasName: item.hostName,
    devMode: 'SWITCH',
  }));
  const wanted = isWanted({ status });
  return {
    code: 0,
    msg: '',
    deviceList: deviceList.filter((each) => wanted(each) && (!sn || each.serialNumber === sn)),
  };
};

/** Returns the filter that the device applies itself. It supports no lists of types or models. */
const filterOf = ({ productType, productClass, status }: DeviceListQuery) => {
  const isList = `${productType}${productClass}`.includes(',');
  if (isList || !(productType || productClass || status)) return undefined;
  return { devType: productClass || undefined, status: status || undefined, productType: productType || undefined };
};

/** Reads the main device's own list. */
const getListedDevices = async (
  network: NetworkRecord,
  query: DeviceListQuery,
  master: DeviceRecord | undefined,
): Promise<DeviceList> => {
  const { host, sid } = mainDevice(network);
  const { success, msg, devices = [] } = await _kestroDevList(host, sid, filterOf(query));
  return { code: success ? 0 : NOT_FOUND, msg, deviceList: devices.map((item) => formatDevice(item, master)) };
};

const getRouters = async (network: NetworkRecord, master: DeviceRecord | undefined): Promise<DeviceList> => {
  const { code, msg, data } = await getNeighborKovDeviceInfo(network, network.kestroUserToken, networkIdOf(network));
  return { code, msg, deviceList: data.map((item) => formatDevice(item, master)) };
};

/** Returns which of the main device's lists can hold what the query asks for. */
const sourcesFor = ({ productType, productClass }: DeviceListQuery) => {
  const types = productType ? productType.toUpperCase().split(',') : undefined;
  const models = productClass ? productClass.toUpperCase().replaceAll('QK-', '').split(',') : undefined;
  const mayHold = (ofType: (type: string) => boolean, ofModel: (model: string) => boolean) =>
    types?.some(ofType) ?? models?.some(ofModel) ?? true;
  const isSwitch = (model: string) => model.includes('LQ') && !model.includes('PYK');
  const listed = mayHold(
    (type) => type !== 'LOQ' && type !== 'GATEWAY',
    (model) => !isSwitch(model) && !model.startsWith('KOV'),
  );
  return {
    listed,
    routers: mayHold(
      (type) => type === 'GATEWAY',
      (model) => /^(?:KOV|VU)/.test(model),
    ),
    switches: mayHold((type) => type === 'LOQ', isSwitch),
  };
};

/**
 * Reads the network's devices from its main device. Fails if one of the lists can't be read, because missing devices
 * would count as gone. A list that the main device doesn't support is a failure only if no device is found.
 */
export const getDevicesListFromLocal = async (
  network: NetworkRecord,
  query: DeviceListQuery,
  master?: DeviceRecord,
): Promise<DeviceList> => {
  const { listed, routers, switches } = sourcesFor(query);
  const nothing: DeviceList = { code: 0, msg: '', deviceList: [] };
  const results = await Promise.all([
    listed ? getListedDevices(network, query, master) : nothing,
    routers ? getRouters(network, master) : nothing,
    switches ? getLoqDevicesListLocal(network) : nothing,
  ]);
  const [mainList, , smart] = results;
  const seen = new Map<string, DeviceRecord>();
  for (const device of results.flatMap(({ deviceList }) => deviceList)) {
    if (!seen.has(device.serialNumber)) seen.set(device.serialNumber, device);
  }
  const isOwn = (device: DeviceRecord) =>
    !smart.deviceList.includes(device) || `${device.networkId}` === networkIdOf(network);
  const foundDevices = [...seen.values()].filter(isOwn);
  const counts = (one: DeviceList) =>
    one.code !== 0 && (one === mainList || !foundDevices.length || one.code !== NO_SUCH_LIST);
  const failure = results.find(counts);
  if (failure) return failure;
  const mayMiss = (routers || switches) && query.status !== 'ON';
  const missing = mayMiss ? await silentDevices(network, new Set(seen.keys()), !!switches && smart.code === 0) : [];
  noteSwitches(
    network,
    foundDevices.filter((device) => smart.deviceList.includes(device)),
  );
  return { code: 0, msg: mainList.msg, deviceList: [...foundDevices, ...missing].filter(isWanted(query)) };
};

/** Finds a device in any of the main device's lists. */
export const findLocalDevice = async (
  network: NetworkRecord,
  sn: string,
  master?: DeviceRecord,
): Promise<{ msg: string; device?: DeviceRecord }> => {
  const { host, sid } = mainDevice(network);
  const listed = await _kestroDevList(host, sid, { sn });
  const entry = listed.devices?.find(({ serialNumber }) => serialNumber === sn);
  if (entry) return { msg: '', device: formatDevice(entry, master) };
  const smart = await getLoqDevicesListLocal(network, networkIdOf(network), null, sn);
  if (smart.deviceList[0]) return { msg: '', device: smart.deviceList[0] };
  const { msg, data } = await getNeighborList(host, sid);
  const neighbor = data.find(({ devSN }) => devSN === sn);
  // A main device that doesn't support smart switches refuses their list. That matters only if the device is known to be one.
  const isSmart = network.neighbors?.some(
    ({ serialNumber, productType }) => serialNumber === sn && productType === 'LOQ',
  );
  const unread = smart.code === SWITCHES_FAILED || isSmart ? smart.msg : '';
  return { msg: listed.msg || unread || msg, device: neighbor && formatDevice(neighbor, master) };
};

/** The network's wireless repeaters, as the main device lists them among its clients. */
export const getWirelessRepeater = (network: NetworkRecord) => {
  const { host, sid } = mainDevice(network);
  return getKestroStaList(host, sid, { repeaterType: 'all' });
};
