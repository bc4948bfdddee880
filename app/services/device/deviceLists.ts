import { I18n } from '#/core/text/I18n';
import { DeviceError, errorMessage, hasSessionEnded, isFinal } from './DeviceError';
import { type DeviceData, deviceCommand, type Host, inDeviceWords, type Sid } from './deviceCommand';

/** An access point as the main device lists it; more fields than these. */
export type ApEntry = {
  serialNumber: string;
  mac?: string;
  product?: string;
  deviceType?: string;
  productClass?: string;
  status?: 'ON' | 'OFF';
  hostName?: string;
  aliasName?: string;
  software?: string;
  staNum?: number | string;
  channel?: string;
  chutil?: string;
};

/** `total`: the length of the whole list, even if only a part was requested. A device may leave it out. */
type ListPage<T> = { code: number; list: T[]; total?: number };
/** Only these devices, or clients. Without `page`, the device sends the whole list or its first page. */
type Query = {
  sn?: string;
  /** The model. */
  devType?: string;
  productType?: string;
  status?: string;
  repeaterType?: string;
  page?: number;
  size?: number;
};

const listRow = { ...inDeviceWords, method: 'devSta.get', noParse: true, needsData: true } as const;
const toPage = <T>(data: Partial<ListPage<T>>): ListPage<T> => {
  const { list = [] } = data;
  const total = data.total === undefined ? undefined : Number(data.total);
  // An answer without a list is invalid, unless its total is 0.
  if (!data.list) return { ...data, code: 0, list, total: total === 0 ? 0 : undefined };
  // If the device gives no total, an empty page is the end.
  return { ...data, code: 0, list, total: total ?? (list.length ? undefined : 0) };
};

/** Puts a device's kind into capitals, as it is compared everywhere. */
export const withKind = <T extends { product?: unknown }>(entry: T): T =>
  typeof entry.product === 'string' ? { ...entry, product: entry.product.toUpperCase() } : entry;

/** One page of the access points. */
export const kestroApListUrl = deviceCommand((host: Host, sid: Sid, query?: Query, slow?: boolean) => ({
  ...listRow,
  host,
  sid,
  slow,
  module: 'ap_list',
  data: query,
  result: (data: Partial<ListPage<ApEntry>>) => toPage({ ...data, list: data.list?.map(withKind) }),
}));

/** One page of the clients. */
export const kestroStaListUrl = deviceCommand((host: Host, sid: Sid, query?: Query, slow?: boolean) => ({
  ...listRow,
  host,
  sid,
  slow,
  module: 'sta_list',
  data: query,
  result: toPage<DeviceData>,
}));

type ReadPage<T> = (host: Host, sid: Sid, query?: Query, slow?: boolean) => Promise<ListPage<T>>;

/** Reads all pages, in the size that the device chose for the first. Throws if they end before the device's total. */
const readPages = async <T>(read: ReadPage<T>, host: Host, sid: Sid, query?: Query): Promise<T[]> => {
  const allItems: T[] = [];
  for (let page = 1, size = 0; ; page++) {
    const answer = await (page === 1 ? read(host, sid, query) : read(host, sid, { page, size, ...query }, true));
    const { list, total = Number.POSITIVE_INFINITY } = answer;
    const isRepeated = page > 1 && JSON.stringify(list[0]) === JSON.stringify(allItems[0]);
    allItems.push(...list);
    // If only a part was requested, an empty page is the end, because `total` may count the whole list.
    const isEndOfPart = query && !list.length && Number.isFinite(total);
    if (allItems.length >= total || isEndOfPart) return allItems;
    if (!list.length || isRepeated) throw new DeviceError(I18n.t('utils.listBrokenOff'), 0);
    size ||= list.length;
  }
};

export type DevicesResult<T = ApEntry> = { success: boolean; msg: string; isSessionOver?: true; devices?: T[] };

/** All access points. */
export const _kestroDevList = async (host: Host, sid: Sid, query?: Query): Promise<DevicesResult> => {
  try {
    return { success: true, msg: '', devices: await readPages(kestroApListUrl, host, sid, query) };
  } catch (error) {
    return { success: false, msg: errorMessage(error), ...(hasSessionEnded(error) && { isSessionOver: true }) };
  }
};

/** All clients. */
export const getKestroStaList = async (
  host: Host,
  sid: Sid,
  query?: Query,
): Promise<{ success: boolean; msg: string; staList?: DeviceData[] }> => {
  try {
    return { success: true, msg: '', staList: await readPages(kestroStaListUrl, host, sid, query) };
  } catch (error) {
    return { success: false, msg: errorMessage(error) };
  }
};

/** A smart switch that a main device sees. */
export type LoqDevice = {
  status: string;
  mac: string;
  serialNumber: string;
  role: string;
  networkId: string;
  networkName: string;
  groupId: string;
  groupName: string;
  ip: string;
  software: string;
  hostName: string;
  deviceType: string;
  product: 'LOQ';
};

type Neighbour = Omit<LoqDevice, 'status' | 'mac' | 'serialNumber' | 'product'> & { devMac: string; devSN: string };

const toSwitch = (device: Neighbour): LoqDevice => ({
  status: 'ON',
  mac: device.devMac,
  serialNumber: device.devSN,
  role: device.role,
  networkId: device.networkId,
  networkName: device.networkName,
  groupId: device.groupId,
  groupName: device.groupName,
  ip: device.ip,
  software: device.software,
  hostName: device.hostName,
  deviceType: device.deviceType.replace('QK-', ''),
  product: 'LOQ',
});

const readSwitches = deviceCommand({
  method: 'devSta.get',
  module: 'loq_neighbor',
  data: {},
  form: 'guarded',
  expired: false,
  needsData: true,
  result: ({ neighbor }: { neighbor?: Neighbour[] }) => neighbor?.map(toSwitch),
});

type LoqResult = {
  /** 0: the device has sent a list; 1: it refused or sent none; 2: no valid answer came, or the device is busy. */
  code: 0 | 1 | 2;
  msg: string;
  /** Empty if the device answered without a list, because it sees no switches. */
  loqData?: LoqDevice[];
};

/**
 * Reads on site the smart switches that a main device sees: all, or with `networkId` those of one network. `status`
 * leaves only those of them that are in this state; without `networkId` it has no effect. Never throws: `code` is 0 if
 * they were read, 1 if the device refused, 2 if it didn't answer. `slow`: allows more time for the answer.
 */
export const fetchLoqDeviceListFromKestroUrl = async (
  host: Host,
  sid: Sid,
  networkId?: string,
  status?: string,
  slow?: boolean,
): Promise<LoqResult> => {
  const isWanted = (device: LoqDevice) =>
    !networkId || (`${device.networkId}` === `${networkId}` && (!status || device.status === status));
  try {
    const switches = await readSwitches(host, sid, slow);
    return { code: switches ? 0 : 1, msg: '', loqData: (switches ?? []).filter(isWanted) };
  } catch (error) {
    return { code: isFinal(error) ? 1 : 2, msg: errorMessage(error) };
  }
};

export const fetchLoqDeviceListFromKestro = (sid: Sid, networkId?: string, status?: string) =>
  fetchLoqDeviceListFromKestroUrl(undefined, sid, networkId, status);
