import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import { type StopFlag, withTimeout } from '#/core/helpers/time';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { errorMessage } from '#/services/device/DeviceError';
import { kestroGetNetworkId, kestroNetworkConnect } from '#/services/device/enrolment';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { findRecord, syncNewNetworkToNimbo } from './newProject';
import { UNKNOWN_SESSION } from './steps';

type NewNetworkCheck = {
  /** False: the user has to join the Wi-Fi again, and the check is repeated. */
  isOnWifi: boolean;
  /** The new network was reached. */
  isConnectNetwork: boolean;
  /** The new network wasn't reached, because its devices have another password by now. */
  isRefused: boolean;
  /** The new network has Internet. */
  isOnline: boolean;
  /** The stored record. It has a `nimboGroupId` if the cloud has the network; else the next synchronisation adds it. */
  network?: NetworkRecord;
};

/** A device needs a moment after its lines were set, and so does the phone if it has lost its Wi-Fi. */
const DEVICE_TIMEOUT_MS = 60000;
/** Counted from the network's first answer. If the line has no Internet, waiting longer doesn't help. */
const INTERNET_TIMEOUT_MS = 20000;
const WIFI_TIMEOUT_MS = 15000;
const CLOUD_TIMEOUT_MS = 15000;

/**
 * Reads to which network the device at `host` belongs. Signs in again if the session has ended: new lines may have
 * restarted the device. `isRefused`: the device has another password.
 */
const readIdentity = async (network: NetworkRecord, host: string) => {
  const answer = await kestroGetNetworkId(host, network.kestroUserToken, true);
  if (answer.code !== UNKNOWN_SESSION) return { identity: answer.data, isRefused: false };
  const { lnid } = network;
  const kestroUserToken = await openUnasked(network, `new ${lnid}`, deviceAt(host).open);
  if (!kestroUserToken) return { identity: undefined, isRefused: true };
  const { data: identity } = await kestroGetNetworkId(host, kestroUserToken, true);
  if (`${identity?.networkId}` === lnid) await networkStore.updateNetwork({ lnid, kestroUserToken });
  return { identity, isRefused: false };
};

/**
 * Waits up to a minute until a network that was just created works: the phone has joined its Wi-Fi `ssidName`, the main
 * device answers, and it has Internet. Then sends the network to the cloud, even if it doesn't work yet, unless the
 * phone isn't on the Wi-Fi. `mainDeviceUrl`: the device's address if the phone is elsewhere; the Wi-Fi doesn't matter
 * then. Never throws: the result says how far it came.
 */
export const checkNewNetwork = async (
  lnid: string,
  ssidName: string,
  mainDeviceUrl?: string,
  stopFlag: StopFlag = { stop: false },
): Promise<NewNetworkCheck> => {
  const network = findRecord(lnid);
  const check: NewNetworkCheck = {
    isOnWifi: false,
    isConnectNetwork: false,
    isRefused: false,
    isOnline: false,
    network,
  };
  if (!network) return check;

  const host = mainDeviceUrl ?? Urls.kestro;
  const startedAt = Date.now();
  let reachedAt = 0;
  /** Returns whether the check is over: the network works, or waiting longer doesn't help. */
  const checkOnce = async (): Promise<boolean> => {
    check.isOnWifi = !!mainDeviceUrl || (await checkWifiConnect([{ ssidName }], ssidName)).success;
    if (!check.isOnWifi) return Date.now() - startedAt > WIFI_TIMEOUT_MS;
    const { identity, isRefused } = await readIdentity(network, host);
    check.isRefused = isRefused;
    check.isConnectNetwork = `${identity?.networkId}` === lnid;
    if (!check.isConnectNetwork) return isRefused || !!identity;
    reachedAt ||= Date.now();
    check.isOnline = (await kestroNetworkConnect(network.kestroUserToken, false, host)).data?.connnected === 'true';
    return check.isOnline || Date.now() - reachedAt > INTERNET_TIMEOUT_MS;
  };
  const tryToCheck = () =>
    checkOnce().catch((error) => {
      console.log('the new network gives no clear answer:', errorMessage(error));
      return false;
    });
  await poll(tryToCheck, (isOver) => isOver, { every: 3000, until: startedAt + DEVICE_TIMEOUT_MS, stopFlag });

  if (check.isOnWifi && !stopFlag.stop) {
    const synchronisation = syncEnd().then(() => syncNewNetworkToNimbo(lnid, []));
    await withTimeout(synchronisation, CLOUD_TIMEOUT_MS).catch(() =>
      console.log('the synchronisation hands it over later'),
    );
  }
  return check;
};
