import { askTwice } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import { byTypeOrder } from '#/core/productTypes';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { readInstalling } from '#/features/upgrade';
import { installingHere } from '#/model/devices/brought';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceKindCounts } from '#/model/topology/TopoLayer';
import { topologyOf } from '#/model/topology/topologyOf';
import { isKivSupport, isMasterSupportFromNimbo } from '#/services/cloud/findDeviceSupport';
import {
  type FoundDevice,
  startOffDevTestFromNimbo,
  startOffDevTestReceiveFromNimbo,
  trackEventDevFind,
  trackEventDevtest,
} from '#/services/cloud/offlineDiagnosis';
import { faultOfMaster, offDevTestLocal } from '#/services/device/offlineTest';
import { kestroSysinfo } from '#/services/device/systemInfo';
import { type FaultGroup, groupByFault, isSwitch, strayDevices } from './faults';

export type OfflineReport = {
  groups: FaultGroup[];
  /** How many devices there are by now, and how many are online. */
  counts: DeviceKindCounts;
  /** When the devices were asked, in milliseconds since the epoch. */
  time: number;
  /** No main device could tell: the groups follow from the list of devices alone. */
  isEstimate: boolean;
  /** So many main devices did not answer. */
  missing?: number;
  /** The cloud doesn't tell which devices install firmware: any of them may. */
  isRiskUnread?: boolean;
};

/** How far it is: reading the list of devices, then asking those that are online. */
export type Step = 'list' | 'search';

type Report = { diag_info: FoundDevice[]; diagTime?: unknown; missing?: number };
type Named = { productType?: string; serialNumber?: string; productClass?: string };

const MIN_GENERATION = 11;
const STILL_SEARCHING = 1;
const POLL_INTERVAL_MS = 2000;
const MAX_SEARCH_MS = 35000;

/** Nobody was able to search, or to tell what was found. What the list of devices tells may do instead. */
class NoSearch extends Error {}

/** `FAILD`: how the relay says that a device did not do as it was told. */
const noSearch = (msg?: string) => new NoSearch(!msg || msg === 'FAILD' ? I18n.t('utils.communityWithDevIssue') : msg);

/** No main device can search: says which one, and what has to be done with it. */
const refuse = (code: string, device?: Named, risk?: string | false): never => {
  const reason = faultOfMaster(code, device) ?? (code === 'master-null' ? I18n.t('netInfo.devCommunicationErr') : code);
  throw new Error(sentences(reason, risk));
};

/** Returns undefined if the cloud doesn't tell. */
const readInstallingIfTold = (network: NetworkRecord) => askTwice(() => readInstalling(network)).catch(() => undefined);

const searchInCloud = async (network: NetworkRecord, devices: DeviceRecord[], stopFlag: StopFlag) => {
  const { errorMsg } = await isMasterSupportFromNimbo(network, devices);
  const masters = errorMsg.ovraMasters ?? [];
  if (!errorMsg.success) {
    // Whoever is sent to look after its power may cut it.
    const installing = await readInstallingIfTold(network);
    if (installing?.length) throw new Error(I18n.t('deviceUpdate.keepPower'));
    const device = masters.find(({ productType }) => productType === 'VUX') ?? masters[0];
    refuse(errorMsg.msg, device, !installing && I18n.t('deviceUpdate.riskUnread'));
  }
  const online = masters.filter(({ onlineStatus, serialNumber }) => onlineStatus === 'ON' && serialNumber);
  const { isSupport } = await isKivSupport(online[0], devices, false);
  if (!isSupport.success) throw noSearch(isSupport.msg);

  const snList = online.map(({ serialNumber }) => serialNumber);
  const run = { network, stopFlag };
  const { webcliTimeout: begin, errorMsg: refusal } = await startOffDevTestFromNimbo(snList, run);
  if (!begin) throw noSearch(refusal?.msg);
  const answers: Awaited<ReturnType<typeof startOffDevTestReceiveFromNimbo>>[] = [];
  await poll(
    async () => answers.push(await startOffDevTestReceiveFromNimbo(snList, begin, run)),
    () => answers.at(-1)?.errorMsg?.code !== STILL_SEARCHING,
    { every: POLL_INTERVAL_MS, until: begin + MAX_SEARCH_MS, stopFlag },
  );
  // When the time is up, what some have told must do.
  const found = answers.findLast(({ dataList }) => dataList)?.dataList;
  if (!found) throw noSearch(answers.at(-1)?.errorMsg?.msg);
  return found;
};

const searchOnSite = async (network: NetworkRecord, devices: DeviceRecord[], stopFlag: StopFlag) => {
  const main = await kestroSysinfo(network.kestroUserToken, false, true).catch(() => refuse('master-null'));
  if (!judgeNewVersion(main.software_version, MIN_GENERATION)) {
    refuse('low-version', { ...main, serialNumber: main.serial_num, productClass: main.product_class });
  }
  const { isSupport } = await isKivSupport(main, devices, true);
  if (!isSupport.success) throw noSearch(isSupport.msg);
  const { response, errorMsg: failure } = await offDevTestLocal(network, undefined, stopFlag);
  if (!response) throw noSearch(failure?.msg);
  return response as Report;
};

const statistics = (network: NetworkRecord, step: string, offlineDevnum: number, more: object) =>
  void trackEventDevtest([
    {
      groupId: network.nimboGroupId,
      offlineDevnum,
      devnum: (network.totalGateway ?? 0) + (network.totalAp ?? 0),
      step,
      ...more,
    },
  ]);

/** All devices of the network. Fails with a text, also when the phone is elsewhere. */
const readDevices = async (network: NetworkRecord, fromNimbo: boolean): Promise<DeviceRecord[]> => {
  if (!fromNimbo) await demandWifi(network);
  const read = () => getDevicesList(network, fromNimbo);
  const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (!success) throw new Error(msg);
  return deviceList;
};

/** Fails with a text. */
const search = (fromNimbo: boolean): ((...args: Parameters<typeof searchOnSite>) => Promise<Report>) =>
  fromNimbo ? searchInCloud : searchOnSite;

/**
 * Finds out why devices of a network are offline: its main devices search for them, which takes about half a minute. Fails
 * with a text when the list can't be read or no main device is able to search. `asksFor`: the device that the user wants
 * to know of comes first.
 */
export const diagnoseOffline = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  stopFlag: StopFlag,
  tell: (step: Step) => void,
  asksFor?: DeviceRecord,
): Promise<OfflineReport> => {
  tell('list');
  const [deviceList, told] = await Promise.all([
    readDevices(network, fromNimbo),
    fromNimbo ? readInstallingIfTold(network) : installingHere(network),
  ]);
  const installing = told ?? installingHere(network);
  const rank = ({ serialNumber }: DeviceRecord) => (serialNumber === asksFor?.serialNumber ? 0 : 1);
  const offline = deviceList.filter((one) => !isOnlineNow(one)).sort((a, b) => rank(a) - rank(b) || byTypeOrder(a, b));
  const counts = topologyOf(deviceList);
  // Of switches the others know nothing.
  const asked = offline.filter((device) => !isSwitch(device) && !installing.includes(device.serialNumber));
  const done = (report?: Report): OfflineReport => {
    const groups = groupByFault(offline, report?.diag_info, installing);
    const isEstimate = !report && asked.length > 0;
    const time = Number(report?.diagTime) || Date.now();
    return { groups, counts, isEstimate, time, missing: report?.missing, isRiskUnread: !told };
  };
  if (!asked.length) return done();

  tell('search');
  statistics(network, 'diagnoseNet', asked.length, { devclass: asksFor?.productClass ?? '' });
  const found = await search(fromNimbo)(network, deviceList, stopFlag).catch((error) => {
    if (!(error instanceof NoSearch)) throw error;
    console.log('nobody searched for the missing devices', error.message);
    return undefined;
  });
  const report = done(found);
  const faults = report.groups.map(({ fault, devices }) => ({ fault: `${fault}`, count: devices.length }));
  if (!stopFlag.stop) statistics(network, 'diagnoseResult', asked.length, { faults });
  return report;
};

/**
 * Devices that the main devices hear and that belong to nobody, or to this network without being online there. Fails with
 * a text that says why nobody could search.
 */
export const findNearby = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  stopFlag: StopFlag,
): Promise<{ found: FoundDevice[]; missing?: number }> => {
  const devices = await readDevices(network, fromNimbo);
  const report = await search(fromNimbo)(network, devices, stopFlag);
  const online = devices.filter(isOnlineNow).map(({ serialNumber }) => serialNumber);
  const found = strayDevices(report.diag_info ?? [], [network.lnid], online);
  if (found.length && !stopFlag.stop) {
    void trackEventDevFind([{ groupId: network.nimboGroupId, devnum: found.length }]);
  }
  return { found, missing: report.missing };
};

/** Searches like `findNearby`, and stores on the phone what was found, or `[0]` after a failure. */
export const findAndStoreNearby = async (
  storageKey: string,
  ...search: Parameters<typeof findNearby>
): ReturnType<typeof findNearby> => {
  const [, , stopFlag] = search;
  const store = (found: FoundDevice[] | [0]) => {
    if (!stopFlag.stop) kvStorage.save(storageKey, found).catch((error) => console.log('search not stored', error));
  };
  try {
    const result = await findNearby(...search);
    if (result.found.length) store(result.found);
    return result;
  } catch (error) {
    store([0]);
    throw error;
  }
};
