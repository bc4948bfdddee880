import {
  _kestroDevList,
  type ApEntry,
  type DevicesResult,
  fetchLoqDeviceListFromKestroUrl,
  type LoqDevice,
} from './deviceLists';
import { type DeviceNetwork, mainDevice } from './deviceNetwork';

type DeviceSearch = {
  sn?: string;
  productType?: string;
  devType?: string;
  status?: string;
  productClass?: string;
};

/** Access points and smart switches behind the network's main device, by the first of the criteria that is given. */
export const searchDevicesFromKestro = async (
  network: DeviceNetwork,
  search: DeviceSearch = {},
): Promise<DevicesResult<ApEntry | LoqDevice>> => {
  const { sn, productType = '' } = search;
  const status = search.status || undefined;
  const devType = search.devType || search.productClass || '';
  const { host, sid } = mainDevice(network);

  const hasStatus = (one: { status?: string }) => !status || one.status === status;
  const switches = async (wanted: (one: LoqDevice) => boolean): Promise<DevicesResult<LoqDevice>> => {
    const { code, msg, loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid, network.lnid);
    return code === 0 ? { success: true, msg: '', devices: loqData?.filter(wanted) } : { success: false, msg };
  };

  if (sn) {
    const isSwitch = devType.includes('LQ') || productType.includes('LOQ');
    return isSwitch ? switches((one) => one.serialNumber === sn) : _kestroDevList(host, sid, { sn });
  }
  if (devType) {
    return devType.includes('LQ')
      ? switches((one) => one.deviceType === devType && hasStatus(one))
      : _kestroDevList(host, sid, { devType, status });
  }

  const kinds = productType ? productType.split(',') : undefined;
  const found: (ApEntry | LoqDevice)[] = [];
  if (!kinds || kinds.includes('LOQ')) {
    const loq = await switches(hasStatus);
    if (!loq.success) return loq;
    found.push(...(loq.devices ?? []));
  }
  if (!kinds || kinds.some((kind) => kind !== 'LOQ')) {
    const aps = await _kestroDevList(host, sid);
    if (!aps.success) return aps;
    found.push(...(aps.devices ?? []).filter((one) => hasStatus(one) && (!kinds || kinds.includes(`${one.product}`))));
  }
  return { success: true, msg: '', devices: found };
};
