import { checkTolvarPorductByOui, macKey } from '#/core/helpers/mac';
import { judgeNewVersion } from '#/core/helpers/version';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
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
 * Returns the gateway's clients, or undefined if it can't be asked. The user isn't asked for its password: the other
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

const readOnSite = async (network: NetworkRecord, filter?: Filter): Promise<StaListResult> => {
  const main = mainDevice(network);
  const { success, msg, staList = [] } = await getKestroStaList(main.host, main.sid, filter ?? undefined);
  if (!success) return { success, msg };
  const list: StaInfo[] = staList;
  const version = network.masterList?.[0]?.softwareVersion;
  // Without the version nobody knows whether the gateway would list more.
  let isPartial = !version;
  if (judgeNewVersion(version, GATEWAY_LISTS_ALL_SINCE)) {
    const users = await readAtGateway(network);
    // Until the devices are read, another device than the one asked may be the gateway.
    isPartial = !users || !network.gwLayerDevices;
    const known = new Set(list.map(({ mac }) => mac));
    list.push(...(users ?? []).filter(({ mac, sn }) => !known.has(mac) && (!filter?.sn || sn === filter.sn)));
  }
  const shown = list.map((sta) => ({ ...sta, connectType: sta.connectType || 'wireless' }));
  return { success, msg: '', staList: shown, isPartial };
};

const CACHE_MS = 5000;

/** Has the main device report its clients. Screens that ask within seconds share one report. */
const collect = async (network: NetworkRecord, mainSn: string, isWim: boolean, gatewaySn: string, guard: boolean) => {
  const { nimboGroupId } = network;
  const cached = store.getState().cloudStaList.cloudStaList;
  if (cached.staList && cached.nimboGroupId === nimboGroupId && (cached.cacheTime ?? 0) + CACHE_MS >= Date.now()) {
    if (guard) void callInTenant(network, () => triggerUserAppInfo(mainSn));
    return cached.staList as StaInfo[];
  }
  store.dispatch(appActions.clearCloudStaList());
  const report = await getWimStaList(network, isWim, gatewaySn, guard, mainSn);
  const staList = report.map((sta): StaInfo => ({ ...sta, activeTime: (Number(sta.activeTime) || 0) * 1000 }));
  if (staList.length) store.dispatch(appActions.setCloudStaList({ nimboGroupId, cacheTime: Date.now(), staList }));
  return staList;
};

/** Returns the clients of those access points that are missing in the report. */
const missingIn = async (report: StaInfo[], allClients: StaInfo[], network: NetworkRecord) => {
  if (!allClients.length) return [];
  const { deviceList } = await getDevicesList(network, true, { productType: 'AP' });
  const points = new Set(deviceList.map(({ serialNumber }) => serialNumber));
  const devices = new Set(report.map(({ sn }) => sn));
  const macs = new Set(report.map(({ mac }) => mac));
  return allClients.filter(({ sn = '', mac }) => points.has(sn) && !devices.has(sn) && !macs.has(mac));
};

/** Called with the clients that the cloud already knows, while the main device is asked for a newer list. */
type Early = (staList: StaInfo[]) => void;

const readInCloud = async (
  network: NetworkRecord,
  filter?: Filter,
  guard = false,
  onEarly?: Early,
): Promise<StaListResult> => {
  const masters = network.masterList ?? [];
  const [main, ...otherDevices] = masters.filter(isOnlineNow);
  const capacity = getCloudAbility('TERMINAL', ['max_user']);
  const readAll = async (): Promise<StaListResult> => {
    const ask = () => getAllCurrentUserListDetailFromNimbo(network, true, filter);
    const reply = await callInTenant(network, ask);
    if (!reply.success) return { success: false, msg: reply.msg };
    return { success: true, msg: '', staList: (reply.list ?? []) as StaInfo[] };
  };
  // A home router reports all clients itself. The cloud's own list is read only if it doesn't.
  const isHomeRouter = masters.length === 1 && masters[0]?.productType === 'WIM';
  const known = isHomeRouter ? undefined : await readAll();
  if (known?.success === false) return known;
  const allClients = known?.staList ?? [];
  const { ability } = await capacity;
  const limit = Number.parseInt(ability?.max_user ?? '', 10) || 0;
  if (!limit && isHomeRouter) return readAll();
  if (!limit || allClients.length > limit || !main || otherDevices.length)
    return { success: true, msg: '', staList: allClients };

  if (allClients.length) onEarly?.(allClients);
  const gateway = network.gwLayerDevices?.find(isOnlineNow);
  const isBeside = gateway?.productType === 'VUX' && gateway.serialNumber !== network.mainDeviceSn;
  const gatewaySn = isBeside ? gateway.serialNumber : '';
  const report = await collect(network, main.serialNumber, main.productType === 'WIM', gatewaySn, guard);
  if (!report.length) return known ?? readAll();
  const extra = await missingIn(report, allClients, network);
  const places = new Map(allClients.map(({ mac }, index) => [macKey(mac), index]));
  const placeOf = ({ mac }: StaInfo) => places.get(macKey(mac)) ?? allClients.length;
  // Clients that are shown already keep their place.
  const staList = [...report.filter(({ mac }) => !checkTolvarPorductByOui(mac)), ...extra].sort(
    (a, b) => placeOf(a) - placeOf(b),
  );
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
  onEarly?: Early,
): Promise<StaListResult> => {
  const start = Date.now();
  const result = await (fromNimbo ? readInCloud(network, filter, guard, onEarly) : readOnSite(network, filter));
  const { success, msg, staList } = result;
  console.log('clients', { filter, fromNimbo, success, msg, count: staList?.length, ms: Date.now() - start });
  return result;
};
