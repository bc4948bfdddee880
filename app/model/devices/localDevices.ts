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
import { findSilentDevices, noteSwitches } from './silentDevices';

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

/**
 * Reads on site the smart switches that the main device sees: all, those of one network or in one state, or a single
 * one.
 */
export const getLoqDevicesListLocal = async (
  network: NetworkRecord,
  networkId?: string | null,
  status?: string | null,
  sn?: string | null,
  longTimeout = false,
): Promise<DeviceList> => {
  const { host, sid } = mainDevice(network);
  const answer = await fetchLoqDeviceListFromKestroUrl(host, sid, networkId ?? undefined, undefined, longTimeout);
  if (!answer.loqData) {
    const isRefused = answer.code === 1;
    return { code: isRefused ? NO_SUCH_LIST : SWITCHES_FAILED, msg: answer.msg, deviceList: [] };
  }
  const switches = answer.loqData.map(
    (item): DeviceRecord => ({
      ...item,
      onlineStatus: 'ON',
      localIp: item.ip,
      productClass: item.deviceType,
      productType: 'LOQ',
      commonType: 'SWITCH',
      softwareVersion: item.software,
      aliasName: item.hostName,
      devMode: 'SWITCH',
    }),
  );
  const deviceList = switches.filter(isWanted({ status })).filter((device) => !sn || device.serialNumber === sn);
  return { code: 0, msg: '', deviceList };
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

/** Reads the command-line routers among the neighbours of the main device. */
const getRouters = async (network: NetworkRecord, master: DeviceRecord | undefined): Promise<DeviceList> => {
  const { code, msg, data } = await getNeighborKovDeviceInfo(network, network.kestroUserToken, networkIdOf(network));
  return { code, msg, deviceList: data.map((item) => formatDevice(item, master)) };
};

/**
 * Returns which of the main device's three lists have to be read for a query: its own one, that of routers and that of
 * smart switches.
 */
const listsFor = ({ productType, productClass }: DeviceListQuery) => {
  const isSwitchModel = (model: string) => model.includes('LQ') && !model.includes('PYK');
  if (productType) {
    const types = productType.toUpperCase().split(',');
    return {
      needsOwnList: types.some((type) => type !== 'LOQ' && type !== 'GATEWAY'),
      needsRouters: types.includes('GATEWAY'),
      needsSwitches: types.includes('LOQ'),
    };
  }
  if (productClass) {
    const models = productClass.toUpperCase().replaceAll('QK-', '').split(',');
    // "VU" models are in the device's own list or, with "KUMA" software, in that of routers.
    return {
      needsOwnList: models.some((model) => !isSwitchModel(model) && !model.startsWith('KOV')),
      needsRouters: models.some((model) => /^(?:KOV|VU)/.test(model)),
      needsSwitches: models.some(isSwitchModel),
    };
  }
  return { needsOwnList: true, needsRouters: true, needsSwitches: true };
};

/**
 * Reads the network's devices on site, from the lists of its main device, and adds known ones that don't answer. If one
 * of the lists can't be read, returns only its error, because missing devices would count as gone. A list that the main
 * device doesn't support is an error only if no device is found.
 */
export const getDevicesListFromLocal = async (
  network: NetworkRecord,
  query: DeviceListQuery,
  master?: DeviceRecord,
): Promise<DeviceList> => {
  const { needsOwnList, needsRouters, needsSwitches } = listsFor(query);
  const emptyList: DeviceList = { code: 0, msg: '', deviceList: [] };
  const lists = await Promise.all([
    needsOwnList ? getListedDevices(network, query, master) : emptyList,
    needsRouters ? getRouters(network, master) : emptyList,
    needsSwitches ? getLoqDevicesListLocal(network) : emptyList,
  ]);
  const [ownList, , switchList] = lists;
  const seenDevices = new Map<string, DeviceRecord>();
  for (const device of lists.flatMap(({ deviceList }) => deviceList)) {
    if (!seenDevices.has(device.serialNumber)) seenDevices.set(device.serialNumber, device);
  }
  // The list of switches also has those of other networks.
  const isSwitch = (device: DeviceRecord) => switchList.deviceList.includes(device);
  const foundDevices = [...seenDevices.values()].filter(
    (device) => !isSwitch(device) || `${device.networkId}` === networkIdOf(network),
  );

  const isFailure = (list: DeviceList) => {
    const isUnsupported = list !== ownList && list.code === NO_SUCH_LIST;
    return list.code !== 0 && !(isUnsupported && foundDevices.length);
  };
  const failure = lists.find(isFailure);
  if (failure) return failure;

  const mayMissDevices = (needsRouters || needsSwitches) && query.status !== 'ON';
  const missingDevices = mayMissDevices
    ? await findSilentDevices(network, new Set(seenDevices.keys()), needsSwitches && switchList.code === 0)
    : [];
  noteSwitches(network, foundDevices.filter(isSwitch));
  return { code: 0, msg: ownList.msg, deviceList: [...foundDevices, ...missingDevices].filter(isWanted(query)) };
};

/** Finds a device on site, in any of the main device's lists. Without a `device` in the result, `msg` says why. */
export const findLocalDevice = async (
  network: NetworkRecord,
  sn: string,
  master?: DeviceRecord,
): Promise<{ msg: string; device?: DeviceRecord }> => {
  const { host, sid } = mainDevice(network);
  const ownList = await _kestroDevList(host, sid, { sn });
  const entry = ownList.devices?.find(({ serialNumber }) => serialNumber === sn);
  if (entry) return { msg: '', device: formatDevice(entry, master) };
  const switchList = await getLoqDevicesListLocal(network, networkIdOf(network), null, sn);
  if (switchList.deviceList[0]) return { msg: '', device: switchList.deviceList[0] };
  const { msg, data } = await getNeighborList(host, sid);
  const neighbor = data.find(({ devSN }) => devSN === sn);
  // A main device that doesn't support smart switches refuses their list. That matters only if the device is known to
  // be one.
  const isSwitch = network.neighbors?.some(
    ({ serialNumber, productType }) => serialNumber === sn && productType === 'LOQ',
  );
  const switchMsg = switchList.code === SWITCHES_FAILED || isSwitch ? switchList.msg : '';
  return { msg: ownList.msg || switchMsg || msg, device: neighbor && formatDevice(neighbor, master) };
};

/** The network's wireless repeaters, as the main device lists them among its clients. */
export const getWirelessRepeater = (network: NetworkRecord) => {
  const { host, sid } = mainDevice(network);
  return getKestroStaList(host, sid, { repeaterType: 'all' });
};
