import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { poll } from '#/core/helpers/poll';
import { type StopFlag, withTimeout } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { loginKestro } from '#/services/device/login';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import { getFactoryStatus } from './newDevice';
import { findRecord, syncNewNetworkToNimbo } from './newProject';

export type NewNetworkCheck = {
  /** False: the user has to join the Wi-Fi again, and the check is repeated. */
  isOnWifi: boolean;
  /** The new network was reached. */
  isConnectNetwork: boolean;
  /** It reaches the Internet. */
  isOnline: boolean;
  /** As it is stored now; with `nimboGroupId` the cloud has it, else it will get it by itself. */
  network?: NetworkRecord;
};

/** A device that has got its lines takes a moment, and so does the phone that has lost its Wi-Fi meanwhile. */
const LINES = 60000;
/** Once the network answers: a line without Internet says so for good. */
const INTERNET = 20000;
const WIFI = 15000;
const CLOUD = 15000;

/** Whether the network that was just created works. Never fails. */
export const checkNewNetwork = async (
  lnid: string,
  ssidName: string,
  stopFlag: StopFlag = { stop: false },
): Promise<NewNetworkCheck> => {
  const network = findRecord(lnid);
  const check: NewNetworkCheck = { isOnWifi: false, isConnectNetwork: false, isOnline: false, network };
  if (!network) return check;

  const begun = Date.now();
  let reached = 0;
  const look = async () => {
    check.isOnWifi = (await checkWifiConnect([{ ssidName }], ssidName)).success;
    if (!check.isOnWifi) return Date.now() - begun > WIFI;
    const password = network.kestroPassword ?? '';
    const { kestroSid } = await loginKestro(Urls.kestro, DEVICE_ADMIN_USER, password, 0, { stop: false });
    if (!kestroSid) return false;
    const { networkInfo } = await getFactoryStatus(Urls.kestro, kestroSid);
    check.isConnectNetwork = `${networkInfo?.networkId}` === lnid;
    if (!check.isConnectNetwork) return !!networkInfo;
    reached ||= Date.now();
    await networkStore.updateNetwork({ lnid, kestroUserToken: kestroSid });
    check.isOnline = (await kestroNetworkConnect(kestroSid, false)).data?.connnected === 'true';
    return check.isOnline || Date.now() - reached > INTERNET;
  };
  await poll(look, (isOver) => isOver, { every: 3000, until: begun + LINES, stopFlag });

  if (check.isOnWifi && !stopFlag.stop) {
    const pushed = syncEnd().then(() => syncNewNetworkToNimbo(lnid, []));
    await withTimeout(pushed, CLOUD).catch(() => console.log('the synchronisation hands it over later'));
  }
  return check;
};
