import { commonDelay } from '#/core/helpers/time';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { learnWifis } from '#/model/onSite/learnWifis';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { platformName } from '#/platform/phone';

/** Synchronising takes long without the Internet, or with thousands of networks. */
const SYNC_TIMEOUT_MS = 10000;
/** An iPhone can't reach the cloud at once after it has changed its Wi-Fi. */
const IPHONE_WIFI_DELAY_MS = 3000;

const synchronise = () => Promise.race([syncNetworks(), commonDelay(SYNC_TIMEOUT_MS)]);

/** A network from the cloud may have no id. Until the cloud learns it, the phone stores it under its group's number. */
const hasNoId = ({ lnid }: NetworkRecord) => lnid.includes('old_');

/** Returns the record of the same network that has an id by now, and deletes the one without. */
const replaceIfKnown = async (network: NetworkRecord): Promise<NetworkRecord> => {
  const { lnid, nimboGroupId, kestroPassword, kestroUserToken } = network;
  const isIdentified = (otherNetwork: NetworkRecord) =>
    otherNetwork.nimboGroupId === nimboGroupId && !hasNoId(otherNetwork);
  const [identifiedNetwork] = nimboGroupId ? networkStore.queryNetwork({ filter: isIdentified }) : [];
  if (!identifiedNetwork) return network;
  if (!identifiedNetwork.kestroPassword && kestroPassword)
    await keepOnRecord(identifiedNetwork, { kestroPassword, kestroUserToken }, true);
  // On this phone only: in the cloud both are one network.
  await networkStore.deleteNetwork(lnid);
  return identifiedNetwork;
};

/** Synchronises a network before it is opened on site for the first time. Returns the record to use. */
export const beforeFirstVisit = async (network: NetworkRecord): Promise<NetworkRecord> => {
  if (network.itemClickNum) return network;
  if (hasNoId(network)) {
    await synchronise();
    return replaceIfKnown(network);
  }
  if (platformName === 'ios' && network.isAppCreate) {
    await commonDelay(IPHONE_WIFI_DELAY_MS);
    await synchronise();
  }
  // By its Wi-Fis, the phone notices that it is at another network, which must not get the password.
  if (!network.mainSsid && !network.ssidList?.length) await learnWifis(network);
  return network;
};
