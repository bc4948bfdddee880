import { deviceCommand, type Host, inDeviceWords, type Sid } from '../deviceCommand';
import {
  _kestroDevList,
  type ApEntry,
  type DevicesResult,
  fetchLoqDeviceListFromKestroUrl,
  kestroApListUrl,
  type LoqDevice,
} from '../deviceLists';
import { type DeviceNetwork, mainDevice } from '../deviceNetwork';
import { neighborRow } from '../neighbors';

// Nobody uses these today.

type Query = Record<string, unknown>;

export const kestroApList = (sid: Sid, query?: Query, slow?: boolean) => kestroApListUrl(undefined, sid, query, slow);

/** The access points as the device lists them. */
export const kestroTunnelApList = deviceCommand((host: Host, sid: Sid, request: object, slow?: boolean) => ({
  ...inDeviceWords,
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'ap_list',
  data: request,
}));

/** How many devices of each type there are. */
export const kestroDeviceCount = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'devSta.get',
  module: 'device_count',
  data: { countType: 'deviceType' },
  form: 'record',
}));

type DeviceSearch = {
  sn?: string;
  productType?: string;
  devType?: string;
  status?: string;
  productClass?: string;
};

/**
 * Finds on site access points and smart switches behind the network's main device: by `sn`, else by model (`devType` or
 * `productClass`), else by type. Without any of these, returns all. `success` is false if a list can't be read.
 */
export const searchDevicesFromKestro = async (
  network: DeviceNetwork,
  search: DeviceSearch = {},
): Promise<DevicesResult<ApEntry | LoqDevice>> => {
  const { sn, productType = '' } = search;
  const status = search.status || undefined;
  const devType = search.devType || search.productClass || '';
  const isSwitchModel = devType.includes('LQ');
  const { host, sid } = mainDevice(network);

  const hasStatus = (device: { status?: string }) => !status || device.status === status;
  const findSwitches = async (matches: (device: LoqDevice) => boolean): Promise<DevicesResult<LoqDevice>> => {
    const { msg, loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid, network.lnid);
    return loqData ? { success: true, msg: '', devices: loqData.filter(matches) } : { success: false, msg };
  };

  if (sn) {
    const isSwitch = isSwitchModel || productType.includes('LOQ');
    return isSwitch ? findSwitches((device) => device.serialNumber === sn) : _kestroDevList(host, sid, { sn });
  }
  if (devType) {
    return isSwitchModel
      ? findSwitches((device) => device.deviceType === devType && hasStatus(device))
      : _kestroDevList(host, sid, { devType, status });
  }

  const types = productType ? productType.split(',') : undefined;
  const devices: (ApEntry | LoqDevice)[] = [];
  if (!types || types.includes('LOQ')) {
    const switches = await findSwitches(hasStatus);
    if (!switches.success) return switches;
    devices.push(...(switches.devices ?? []));
  }
  if (!types || types.some((type) => type !== 'LOQ')) {
    const accessPoints = await _kestroDevList(host, sid);
    if (!accessPoints.success) return accessPoints;
    const hasType = (device: ApEntry) => !types || types.includes(`${device.product}`);
    devices.push(...(accessPoints.devices ?? []).filter((device) => hasStatus(device) && hasType(device)));
  }
  return { success: true, msg: '', devices };
};

export const kestroNeighbor = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  ...neighborRow,
  sid,
  atSecondAddress,
  slow,
}));
