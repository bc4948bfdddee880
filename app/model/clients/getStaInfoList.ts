import { checkTolvarPorductByOui, macKey } from '#/core/helpers/mac';
import { judgeNewVersion } from '#/core/helpers/version';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { atGateway } from '#/model/onSite/deviceSession';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { triggerUserAppInfo } from '#/services/cloud/childGuard';
import { getAllCurrentUserListDetailFromNimbo } from '#/services/cloud/clients';
import { getCloudAbility } from '#/services/cloud/deviceTypes';
import { getWimStaList } from '#/services/cloud/routerClients';
import { callInTenant } from '#/services/cloud/tenants';
import { DeviceError } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { getKestroStaList } from '#/services/device/deviceLists';
import { mainDevice } from '#/services/device/deviceNetwork';
import { kestroAllStaList } from '#/services/device/userList';

/** A client of a network, as the cloud or the main device lists it. `transformStaInfo` turns it into what is shown. */
export type StaInfo = {
  mac: string;
  ip?: string;
  userIp?: string;
  /** The device that it is connected to. */
  sn?: string;
  ssid?: string;
  band?: string;
  channel?: string | number;
  /** Signal strength in dBm. */
  rssi?: string | number;
  /** How long it has been here: seconds on site, milliseconds through the cloud. */
  activeTime?: number;
  /** When it came, in milliseconds since the epoch. */
  onlineTime?: string | number;
  alias?: string;
  name?: string;
  userName?: string;
  hostName?: string;
  /** Of the cloud: "wire", "wireless" or "unknow"; on site it is `connectType`. */
  clientType?: string;
  connectType?: string;
  manufacture?: string;
  manufactureEn?: string;
  onlineStatus?: string;
  /** Through the cloud: what it sends and receives now. */
  uplinkRate?: number | string;
  downlinkRate?: number | string;
  /** On site: the bytes that it has sent and received. */
  flowUp?: number | string;
  flowDown?: number | string;
};

export type StaListResult = {
  success: boolean;
  msg: string;
  staList?: StaInfo[];
  /** Wired clients are missing: the gateway doesn't list them, or could not be asked. */
  isPartial?: boolean;
};

/** Only the clients of this device. */
type Filter = { sn?: string } | null;

const GATEWAY_LISTS_ALL_SINCE = 16;

/**
 * Returns the gateway's clients, or undefined if it can't be reached. The user isn't asked for its password: the other
 * clients are worth showing alone.
 */
const readAtGateway = async (network: NetworkRecord): Promise<StaInfo[] | undefined> => {
  // A command-line router lists no clients.
  if (getNetworkType(network) === 'knet') return undefined;
  const read = async (host: Host, sid: Sid) => {
    const { success, msg, code, list = [] } = await kestroAllStaList(host, sid);
    if (!success) throw new DeviceError(msg, code ?? 0);
    return list;
  };
  return atGateway(network, read, false).catch(() => undefined);
};

/**
 * Reads the network's clients from its main device, and adds those that only the gateway lists. `filter`: only the
 * clients of one device. The result is marked `isPartial` if wired clients may be missing.
 */
const readOnSite = async (network: NetworkRecord, filter?: Filter): Promise<StaListResult> => {
  const main = mainDevice(network);
  const { success, msg, staList = [] } = await getKestroStaList(main.host, main.sid, filter ?? undefined);
  if (!success) return { success, msg };
  const clients: StaInfo[] = staList;
  const version = network.masterList?.[0]?.softwareVersion;
  // Without the version nobody knows whether the gateway would list more.
  let isPartial = !version;
  if (judgeNewVersion(version, GATEWAY_LISTS_ALL_SINCE)) {
    const gatewayClients = await readAtGateway(network);
    // Until it is known which device is the gateway, the main device has answered instead.
    isPartial = !gatewayClients || !network.gwLayerDevices;
    const listedMacs = new Set(clients.map(({ mac }) => mac));
    const missingClients = (gatewayClients ?? []).filter(({ mac }) => !listedMacs.has(mac));
    clients.push(...missingClients.filter(({ sn }) => !filter?.sn || sn === filter.sn));
  }
  const typedClients = clients.map((client) => ({ ...client, connectType: client.connectType || 'wireless' }));
  return { success, msg: '', staList: typedClients, isPartial };
};

const CACHE_MS = 5000;

/**
 * Returns the clients that the main device reports through the cloud. Screens that ask within seconds share one report.
 * `guard`: the device should also report which apps the clients use.
 */
const readReport = async (network: NetworkRecord, main: DeviceRecord, guard: boolean): Promise<StaInfo[]> => {
  const { nimboGroupId } = network;
  const mainSn = main.serialNumber;
  const cachedReport = store.getState().cloudStaList.cloudStaList;
  if (
    cachedReport.staList &&
    cachedReport.nimboGroupId === nimboGroupId &&
    (cachedReport.cacheTime ?? 0) + CACHE_MS >= Date.now()
  ) {
    if (guard) void callInTenant(network, () => triggerUserAppInfo(mainSn));
    return cachedReport.staList as StaInfo[];
  }
  store.dispatch(appActions.clearCloudStaList());
  const gateway = network.gwLayerDevices?.find(isOnlineNow);
  const isSeparate = gateway?.productType === 'VUX' && gateway.serialNumber !== network.mainDeviceSn;
  const gatewaySn = isSeparate ? gateway.serialNumber : '';
  const report = await getWimStaList(network, main.productType === 'WIM', gatewaySn, guard, mainSn);
  // The report has seconds.
  const staList = report.map((client): StaInfo => ({ ...client, activeTime: (Number(client.activeTime) || 0) * 1000 }));
  if (staList.length) store.dispatch(appActions.setCloudStaList({ nimboGroupId, cacheTime: Date.now(), staList }));
  return staList;
};

/** Returns the clients of those access points that are missing in the main device's report. */
const missingIn = async (report: StaInfo[], cloudClients: StaInfo[], network: NetworkRecord) => {
  if (!cloudClients.length) return [];
  const { deviceList } = await getDevicesList(network, true, { productType: 'AP' });
  const accessPointSns = new Set(deviceList.map(({ serialNumber }) => serialNumber));
  const reportedSns = new Set(report.map(({ sn }) => sn));
  const reportedMacs = new Set(report.map(({ mac }) => mac));
  return cloudClients.filter(
    ({ sn = '', mac }) => accessPointSns.has(sn) && !reportedSns.has(sn) && !reportedMacs.has(mac),
  );
};

/** Sorts clients in the order of those that the user sees already; new ones follow at the end. */
const inOrderOf = (shownClients: StaInfo[], clients: StaInfo[]) => {
  const indexes = new Map(shownClients.map(({ mac }, index) => [macKey(mac), index]));
  const indexOf = ({ mac }: StaInfo) => indexes.get(macKey(mac)) ?? shownClients.length;
  return [...clients].sort((a, b) => indexOf(a) - indexOf(b));
};

/** Returns the clients as the cloud knows them. */
const readCloudList = async (network: NetworkRecord, filter?: Filter): Promise<StaListResult> => {
  const reply = await callInTenant(network, () => getAllCurrentUserListDetailFromNimbo(network, true, filter));
  if (!reply.success) return { success: false, msg: reply.msg };
  return { success: true, msg: '', staList: (reply.list ?? []) as StaInfo[] };
};

/** Returns for how many clients at most the main device reports them; 0 if it never does. */
const readReportLimit = async () => {
  const { ability } = await getCloudAbility('TERMINAL', ['max_user']);
  return Number.parseInt(ability?.max_user ?? '', 10) || 0;
};

/** Called with the clients that the cloud already knows, while the main device is asked for a newer list. */
type EarlyListener = (staList: StaInfo[]) => void;

/**
 * Reads the network's clients through the cloud: the main device's report or, if there is none, the cloud's own list,
 * which is older. The device isn't asked if there are too many clients or several main devices. `onEarly` gets the
 * cloud's list while the device is asked. `guard`: the device should also report which apps the clients use.
 */
const readInCloud = async (
  network: NetworkRecord,
  filter?: Filter,
  guard = false,
  onEarly?: EarlyListener,
): Promise<StaListResult> => {
  const reportLimitPromise = readReportLimit();
  const masters = network.masterList ?? [];
  const [main, ...otherMasters] = masters.filter(isOnlineNow);
  // A home router reports all clients itself. The cloud's own list is read only if it doesn't.
  const isHomeRouter = masters.length === 1 && masters[0]?.productType === 'WIM';
  const cloudList = isHomeRouter ? undefined : await readCloudList(network, filter);
  if (cloudList?.success === false) return cloudList;
  const cloudClients = cloudList?.staList ?? [];

  // With more clients than this, the main device doesn't report them; with 0 it never does.
  const reportLimit = await reportLimitPromise;
  if (!reportLimit && isHomeRouter) return readCloudList(network, filter);
  const canReport = reportLimit && cloudClients.length <= reportLimit;
  if (!canReport || !main || otherMasters.length) return { success: true, msg: '', staList: cloudClients };

  if (cloudClients.length) onEarly?.(cloudClients);
  const report = await readReport(network, main, guard);
  if (!report.length) return cloudList ?? readCloudList(network, filter);
  // The report also lists the maker's own devices, which aren't clients.
  const reportedClients = report.filter(({ mac }) => !checkTolvarPorductByOui(mac));
  const missingClients = await missingIn(report, cloudClients, network);
  const staList = inOrderOf(cloudClients, [...reportedClients, ...missingClients]);
  return { success: true, msg: '', staList: filter?.sn ? staList.filter(({ sn }) => sn === filter.sn) : staList };
};

/**
 * Returns the clients on the network, from the cloud or from its main device. Never fails: look at `success`. With
 * `guard` the main device also reports which applications they use.
 */
export const getStaInfoList = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  filter?: Filter,
  guard = false,
  onEarly?: EarlyListener,
): Promise<StaListResult> => {
  const startedAt = Date.now();
  const result = await (fromNimbo ? readInCloud(network, filter, guard, onEarly) : readOnSite(network, filter));
  const { success, msg, staList } = result;
  console.log('clients', { filter, fromNimbo, success, msg, count: staList?.length, ms: Date.now() - startedAt });
  return result;
};
