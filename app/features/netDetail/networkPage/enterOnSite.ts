import { commonDelay, withTimeout } from '#/core/helpers/time';
import { isListedInCloud } from '#/model/devices/isListedInCloud';
import { learnId } from '#/model/onSite/learnId';
import { learnWifis } from '#/model/onSite/learnWifis';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandOwn, OtherNetwork } from '#/model/onSite/ownNetwork';
import { isOnWifi, noteWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { platformName } from '#/platform/phone';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { kestroGetNetworkId, type NetworkIdentity } from '#/services/device/enrolment';
import { checkWifiConnect, readCurrentSsid } from '#/services/device/phoneWifi';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';

/**
 * The phone is on another Wi-Fi, so the main device wasn't asked. `isNew`: on that of a new device. `isOthers`: another
 * network's device has answered.
 */
export class OtherWifi extends Error {
  constructor(
    readonly isNew: boolean,
    readonly isOthers = false,
  ) {
    super();
  }
}

/**
 * Returns the error for a phone on another Wi-Fi. `error`: what answered there. A factory Wi-Fi isn't that of a new
 * device if a project has kept it, unless all devices have left that project.
 */
const otherWifiError = async (error?: unknown) => {
  if (error instanceof OtherNetwork) return new OtherWifi(error.isNew, !error.isNew);
  const ssid = await readCurrentSsid();
  const hasIt = ({ mainSsid, ssidList = [], totalCount }: NetworkRecord) =>
    totalCount !== 0 && (mainSsid === ssid || ssidList.some(({ ssidName }) => ssidName === ssid));
  return new OtherWifi(ssid.startsWith('@Tolvar-m') && !networkStore.queryNetwork({ filter: hasIt }).length);
};

/** On another Wi-Fi there may be no answer. */
const ANSWER_TIMEOUT_MS = 3000;

/**
 * Whether the phone is at the network, although it doesn't know the Wi-Fi: the Wi-Fis may have been renamed. The
 * session of an earlier visit shows it. Only the network's own main device accepts it, and no other device gets the
 * password.
 */
const isMainDeviceHere = async (network: NetworkRecord) => {
  const { kestroUserToken } = network;
  if (!kestroUserToken) return false;
  const asking = withTimeout(kestroGetNetworkId(undefined, kestroUserToken), ANSWER_TIMEOUT_MS);
  const answer = await asking.catch(() => undefined);
  return answer?.data?.networkId === networkIdOf(network);
};

/**
 * Learns a network's id from its main device. Another network may have the same Wi-Fi and password, so the cloud has to
 * list the device that answers.
 */
const learnOwnId = async (network: NetworkRecord, reportedIdentity?: NetworkIdentity) => {
  const knownId = networkIdOf(network);
  const reportedId = `${reportedIdentity?.networkId || 0}`;
  if (reportedId === '0' || reportedId === knownId) return;
  const { serial_num } = await kestroSysinfoUrl(undefined, network.kestroUserToken);
  const isListed = await isListedInCloud(network, serial_num);
  if (isListed) await learnId(network, reportedIdentity);
  else if (knownId || isListed === false) throw new OtherNetwork();
};

/** Opens a session at the network's main device. */
const openSession = async (network: NetworkRecord) => {
  // It may be a tunnel from an earlier visit through the cloud.
  network.mainDeviceUrl = undefined;
  const { success, msg, data } = await readAtMainDevice(network, async () => {
    const answer = await kestroGetNetworkId(undefined, network.kestroUserToken);
    return { ...answer, success: answer.code === 0 };
  });
  if (!success) throw new Error(msg);
  demandOwn(network, data);
  await learnOwnId(network, data);
  return { entered: true };
};

/**
 * Opens a session at the network's main device, over the phone's Wi-Fi. Throws if this Wi-Fi doesn't lead to the
 * network. Notes whether it does, and updates the network's own Wi-Fis, which may have been renamed. `isSureOfWifi`:
 * the user says that the phone is on the right one.
 */
export const enterOnSite = async (network: NetworkRecord, isSureOfWifi?: boolean) => {
  // An iPhone that comes from its settings doesn't know its Wi-Fi at once.
  if (platformName === 'ios') await commonDelay(1000);
  const ssid = await readCurrentSsid();
  if (isSureOfWifi) noteWifi(network, ssid);
  else if (!(await isOnWifi(network))) {
    const [isHere] = await Promise.all([isMainDeviceHere(network), learnWifis(network)]);
    if (isHere) noteWifi(network, ssid);
    else if (!(await isOnWifi(network))) throw await otherWifiError();
  }
  try {
    const session = await openSession(network);
    const isWifiKnown = (await checkWifiConnect(network.ssidList, network.mainSsid)).success;
    // The main device itself can now say which Wi-Fis it has (`false`: not through the cloud).
    if (!isWifiKnown) await learnWifis(network, false);
    return session;
  } catch (error) {
    if (error instanceof OtherNetwork) noteWifi(network, ssid, false);
    if (!(await isOnWifi(network))) throw await otherWifiError(error);
    throw error instanceof OtherNetwork ? new Error(error.isNew ? 'new device' : 'incorrect network') : error;
  }
};
