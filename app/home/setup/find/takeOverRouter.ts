import type { StopFlag } from '#/core/helpers/time';
import { takeOverOldNetwork } from '#/model/create/takeOverOldNetwork';
import type { NetworkData } from '#/model/create/types';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { mayOnlyLook } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getHomeNetworkName, isDefaultNetworkName } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { getPykDeviceStatus } from '#/services/cloud/deviceCare';
import { isMaybeForeign } from '../../project/homes/readHomes';
import { registerHome } from '../registerHome';

const HELD_BY_ANOTHER = 4018;
const REGISTRATION_TIMEOUT_MS = 60000;

const ownRecord = (lnid: string) => {
  const isOwn = isOwnedBy(getOwner());
  const isHere = (one: NetworkRecord) => one.lnid === lnid && one.syncNimboStatus !== 'DELETE' && isOwn(one);
  return networkStore.queryNetwork({ filter: isHere })[0];
};

type Taken = { network: NetworkRecord; holder?: undefined; isUnchecked?: undefined };

/**
 * Adds a router that is already set up to the user's homes. If it belongs to another account, returns that as `holder`. If the
 * cloud can't tell now, adds nothing and returns `isUnchecked`.
 */
export const takeOverRouter = async (
  found: NetworkData,
  ssidName: string,
  stopFlag: StopFlag,
): Promise<Taken | { holder: string; isUnchecked?: undefined } | { holder?: undefined; isUnchecked: true }> => {
  const { lnid, networkName = '', ssidList, kestroPassword = '', kestroUserToken = '' } = found;
  const [router] = found.masterList as [DeviceRecord];
  const known = ownRecord(lnid);
  if (!known || isMaybeForeign(known)) {
    const { code, accountInfo } = await getPykDeviceStatus(router.serialNumber);
    if (code === HELD_BY_ANOTHER) return { holder: `${accountInfo ?? ''}` };
    // Any other refusal means that the router belongs to nobody.
    if (code === undefined) return { isUnchecked: true };
  }
  if (known) {
    await networkStore.updateNetwork({ lnid, kestroPassword, kestroUserToken });
    // From then on, `mayWrite` knows the user's right.
    await mayOnlyLook(known);
    return { network: known };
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
  await registerHome(lnid, found.masterList ?? [], Date.now() + REGISTRATION_TIMEOUT_MS, stopFlag);
  return { network: ownRecord(lnid) ?? network };
};
