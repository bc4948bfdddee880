import type { StopFlag } from '#/core/helpers/time';
import { takeOverOldNetwork } from '#/model/create/takeOverOldNetwork';
import type { NetworkData } from '#/model/create/types';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { learnRight } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getHomeNetworkName, isDefaultNetworkName } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { holderOf } from '../../shared/holderOf';
import { registerHome } from '../registerHome';

const REGISTRATION_TIMEOUT_MS = 60000;

/** Returns the record of one of the user's homes. */
const ownRecordOf = (lnid: string) => {
  const isOwn = isOwnedBy(getOwner());
  const isOwnHome = (network: NetworkRecord) =>
    network.lnid === lnid && network.syncNimboStatus !== 'DELETE' && isOwn(network);
  return networkStore.queryNetwork({ filter: isOwnHome })[0];
};

/**
 * Adds a router that is already set up to the user's homes, and returns its home. If the router belongs to another
 * account, adds nothing and returns that account as `holder`.
 */
export const takeOverRouter = async (
  foundNetwork: NetworkData,
  ssidName: string,
  stopFlag: StopFlag,
): Promise<{ network: NetworkRecord; holder?: undefined } | { holder: string }> => {
  const { lnid, networkName = '', ssidList, kestroPassword = '', kestroUserToken = '' } = foundNetwork;
  const [router] = foundNetwork.masterList as [DeviceRecord];
  const knownNetwork = ownRecordOf(lnid);
  const isRefused = () => ownRecordOf(lnid)?.syncNimboStatus === 'SYNCERR';
  const presentHolder = !knownNetwork || isRefused() ? await holderOf(router.serialNumber) : undefined;
  if (presentHolder !== undefined) return { holder: presentHolder };
  if (knownNetwork) {
    await networkStore.updateNetwork({ lnid, kestroPassword, kestroUserToken });
    await learnRight(knownNetwork);
    return { network: knownNetwork };
  }

  const name = isDefaultNetworkName(networkName) ? getHomeNetworkName() : networkName;
  const network = await takeOverOldNetwork(
    { networkId: lnid, networkName: name, groupId: '0' },
    { ssidList },
    ssidName,
    kestroPassword,
    kestroUserToken,
    router.serialNumber,
    router.productClass,
    router.productType,
  );
  await registerHome(lnid, foundNetwork.masterList ?? [], Date.now() + REGISTRATION_TIMEOUT_MS, stopFlag);
  // The first time, the cloud may not have answered.
  const holder = isRefused() && !stopFlag.stop ? await holderOf(router.serialNumber) : undefined;
  if (holder === undefined) return { network: ownRecordOf(lnid) ?? network };
  await networkStore.deleteNetwork(lnid);
  return { holder };
};
