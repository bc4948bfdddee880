import { askTwice } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import { byTypeOrder } from '#/core/productTypes';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import { labelled, sentences } from '#/core/text/phrases';
import { readInstalling } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { isRestarting } from '#/model/devices/sentAway';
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
  /** How many devices there are now, and how many are online. */
  counts: DeviceKindCounts;
  /** When the devices were asked, in milliseconds since the epoch. */
  time: number;
  /** No main device could search, so the groups come from the list of devices alone. */
  isEstimate: boolean;
  /** How many main devices did not answer. */
  silentMainDevices?: number;
  /** The cloud doesn't tell which devices are installing firmware, so any of them may be. */
  isRiskUnread?: boolean;
};

/** 'list': reading the list of devices. 'search': main devices search for those that are offline. */
export type SearchStep = 'list' | 'search';

type Report = { diag_info: FoundDevice[]; diagTime?: unknown; missing?: number };
type MainDevice = { productType?: string; serialNumber?: string; productClass?: string };

const MIN_GENERATION = 11;
const STILL_SEARCHING = 1;
const POLL_INTERVAL_MS = 2000;
const MAX_SEARCH_MS = 35000;

/** No device could search, or tell what it found. The list of devices may be enough then. */
class NoSearch extends Error {}

/** The relay answers "FAILD" if a device hasn't carried out a command. */
const noSearchError = (msg?: string) =>
  new NoSearch(!msg || msg === 'FAILD' ? I18n.t('utils.communityWithDevIssue') : msg);

/**
 * Throws because no main device can search. The message names the device, and says what to do with it. `code`: why it
 * can't.
 */
const throwCannotSearch = (code: string, device?: MainDevice, risk?: string | false): never => {
  const reason = faultOfMaster(code, device) ?? (code === 'master-null' ? I18n.t('netInfo.devCommunicationErr') : code);
  throw new Error(sentences(reason, risk));
};

/** Returns undefined if the cloud doesn't tell. */
const readInstallingIfTold = (network: NetworkRecord) => askTwice(() => readInstalling(network)).catch(() => undefined);

/**
 * Through the cloud, has the network's main devices search for devices near by, and returns what they have found
 * within half a minute. If they are offline or their firmware is too old, throws an error that tells the user what to
 * do. Throws `NoSearch` if no access point can search, or if no result comes.
 */
const searchInCloud = async (network: NetworkRecord, devices: DeviceRecord[], stopFlag: StopFlag) => {
  const { errorMsg } = await isMasterSupportFromNimbo(network, devices);
  const mainDevices = errorMsg.ovraMasters ?? [];
  if (!errorMsg.success) {
    // The message may send the user to the device's power supply. During an installation, he must not cut it.
    const installing = await readInstallingIfTold(network);
    if (installing?.length) throw new Error(I18n.t('deviceUpdate.keepPower'));
    const device = mainDevices.find(({ productType }) => productType === 'VUX') ?? mainDevices[0];
    if (device && isRestarting(device)) throw new Error(labelled(I18n.t('devDetail.restarting'), device.productClass));
    throwCannotSearch(errorMsg.msg, device, !installing && I18n.t('deviceUpdate.riskUnread'));
  }
  const onlineMainDevices = mainDevices.filter(
    ({ onlineStatus, serialNumber }) => onlineStatus === 'ON' && serialNumber,
  );
  const { isSupport } = await isKivSupport(onlineMainDevices[0], devices, false);
  if (!isSupport.success) throw noSearchError(isSupport.msg);

  const snList = onlineMainDevices.map(({ serialNumber }) => serialNumber);
  const target = { network, stopFlag };
  const { webcliTimeout: startedAt, errorMsg: refusal } = await startOffDevTestFromNimbo(snList, target);
  if (!startedAt) throw noSearchError(refusal?.msg);
  const answers: Awaited<ReturnType<typeof startOffDevTestReceiveFromNimbo>>[] = [];
  await poll(
    async () => answers.push(await startOffDevTestReceiveFromNimbo(snList, startedAt, target)),
    () => answers.at(-1)?.errorMsg?.code !== STILL_SEARCHING,
    { every: POLL_INTERVAL_MS, until: startedAt + MAX_SEARCH_MS, stopFlag },
  );
  // When the time is up, the answers so far have to be enough.
  const report = answers.findLast(({ dataList }) => dataList)?.dataList;
  if (!report) throw noSearchError(answers.at(-1)?.errorMsg?.msg);
  return report;
};

/**
 * Has the main device search for devices near by, over the network's Wi-Fi, and returns what it has found. If it
 * doesn't answer or its firmware is too old, throws an error that tells the user so. Throws `NoSearch` if no access
 * point can search, or if no result comes.
 */
const searchOnSite = async (network: NetworkRecord, devices: DeviceRecord[], stopFlag: StopFlag) => {
  const mainDevice = await kestroSysinfo(network.kestroUserToken, false, true).catch(() =>
    throwCannotSearch('master-null'),
  );
  if (!judgeNewVersion(mainDevice.software_version, MIN_GENERATION)) {
    throwCannotSearch('low-version', {
      ...mainDevice,
      serialNumber: mainDevice.serial_num,
      productClass: mainDevice.product_class,
    });
  }
  const { isSupport } = await isKivSupport(mainDevice, devices, true);
  if (!isSupport.success) throw noSearchError(isSupport.msg);
  const { response, errorMsg: failure } = await offDevTestLocal(network, undefined, stopFlag);
  if (!response) throw noSearchError(failure?.msg);
  return response as Report;
};

type Statistics = Parameters<typeof trackEventDevtest>[0][number];

const trackStep = (
  network: NetworkRecord,
  step: string,
  offlineDevnum: number,
  more: Pick<Statistics, 'devclass' | 'faults'>,
) =>
  void trackEventDevtest([
    {
      groupId: network.nimboGroupId,
      offlineDevnum,
      devnum: (network.totalGateway ?? 0) + (network.totalAp ?? 0),
      step,
      ...more,
    },
  ]);

/** Returns all devices of the network. Throws with a text for the user, also if the phone is on another Wi-Fi. */
const readDevices = async (network: NetworkRecord, fromNimbo: boolean): Promise<DeviceRecord[]> => {
  if (!fromNimbo) await demandWifi(network);
  const read = () => getDevicesList(network, fromNimbo);
  const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (!success) throw new Error(msg);
  return deviceList;
};

/** Has the main devices search, through the cloud or on site. */
const search = (
  network: NetworkRecord,
  fromNimbo: boolean,
  devices: DeviceRecord[],
  stopFlag: StopFlag,
): Promise<Report> =>
  fromNimbo ? searchInCloud(network, devices, stopFlag) : searchOnSite(network, devices, stopFlag);

/**
 * Finds out why devices of a network are offline. Its main devices search for them, which takes about half a minute. If
 * none can search, the reasons are an estimate. Throws with a text for the user, for example if the main devices are
 * offline. `tell` gets each step. `openedDevice`: from whose page the user comes; it is put first.
 */
export const diagnoseOffline = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  stopFlag: StopFlag,
  tell: (step: SearchStep) => void,
  openedDevice?: DeviceRecord,
): Promise<OfflineReport> => {
  tell('list');
  // On site, the phone only knows what it installs itself.
  const [deviceList, toldInstalling] = await Promise.all([
    readDevices(network, fromNimbo),
    fromNimbo ? readInstallingIfTold(network) : phoneUpgradesOf(network),
  ]);
  const installing = toldInstalling ?? phoneUpgradesOf(network);
  const rank = ({ serialNumber }: DeviceRecord) => (serialNumber === openedDevice?.serialNumber ? 0 : 1);
  const offlineDevices = deviceList
    .filter((device) => !isOnlineNow(device))
    .sort((a, b) => rank(a) - rank(b) || byTypeOrder(a, b));
  const counts = topologyOf(deviceList);
  // The main devices know nothing about switches.
  const searchedDevices = offlineDevices.filter(
    (device) => !isSwitch(device) && !isRestarting(device) && !installing.includes(device.serialNumber),
  );
  const createReport = (report?: Report): OfflineReport => {
    const groups = groupByFault(offlineDevices, report?.diag_info, installing);
    const isEstimate = !report && searchedDevices.length > 0;
    const time = Number(report?.diagTime) || Date.now();
    return { groups, counts, isEstimate, time, silentMainDevices: report?.missing, isRiskUnread: !toldInstalling };
  };
  if (!searchedDevices.length) return createReport();

  tell('search');
  trackStep(network, 'diagnoseNet', searchedDevices.length, { devclass: openedDevice?.productClass ?? '' });
  const searchResult = await search(network, fromNimbo, deviceList, stopFlag).catch((error) => {
    if (!(error instanceof NoSearch)) throw error;
    console.log('nobody searched for the missing devices', error.message);
    return undefined;
  });
  const report = createReport(searchResult);
  const faults = report.groups.map(({ fault, devices }) => ({ fault: `${fault}`, count: devices.length }));
  if (!stopFlag.stop) trackStep(network, 'diagnoseResult', searchedDevices.length, { faults });
  return report;
};

/**
 * Returns the devices near by that belong to no network, or to this one without being online. Throws with a text for
 * the user if no device could search.
 */
export const findNearby = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  stopFlag: StopFlag,
): Promise<{ found: FoundDevice[]; silentMainDevices?: number }> => {
  const devices = await readDevices(network, fromNimbo);
  const report = await search(network, fromNimbo, devices, stopFlag);
  const onlineSerialNumbers = devices.filter(isOnlineNow).map(({ serialNumber }) => serialNumber);
  const foundDevices = strayDevices(report.diag_info ?? [], [network.lnid], onlineSerialNumbers);
  if (foundDevices.length && !stopFlag.stop) {
    void trackEventDevFind([{ groupId: network.nimboGroupId, devnum: foundDevices.length }]);
  }
  return { found: foundDevices, silentMainDevices: report.missing };
};

/**
 * Searches for devices near a network and returns them, or throws. If it finds any, also stores them on the phone. If
 * the search fails, stores `[0]` as a sign of that.
 */
export const findAndStoreNearby = async (
  storageKey: string,
  network: NetworkRecord,
  fromNimbo: boolean,
  stopFlag: StopFlag,
): ReturnType<typeof findNearby> => {
  const store = (found: FoundDevice[] | [0]) => {
    if (!stopFlag.stop) kvStorage.save(storageKey, found).catch((error) => console.log('search not stored', error));
  };
  try {
    const result = await findNearby(network, fromNimbo, stopFlag);
    if (result.found.length) store(result.found);
    return result;
  } catch (error) {
    store([0]);
    throw error;
  }
};
