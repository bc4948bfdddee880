import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { genNetworkName, isDefaultNetworkName } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import type { NetworkIdentity } from '#/services/device/enrolment';
import type { WirelessConfig } from '#/services/device/wireless';

/**
 * Stores the record of a network that was set up elsewhere, and returns it. If the user is signed in, also sends it to
 * the cloud. The record names the Wi-Fi `ssidName`, on which the phone has found the network, or the network's last
 * Wi-Fi if none has that name.
 */
export const takeOverOldNetwork = async (
  { networkId: lnid, networkName, groupId: lgid }: NetworkIdentity,
  { ssidList = [] }: Pick<WirelessConfig, 'ssidList'>,
  ssidName: string,
  kestroPassword: string,
  kestroSid: string,
  mainDeviceSn: string,
  mainProductClass: string,
  mainProductType: string,
  placeDue?: NetworkRecord['placeDue'],
): Promise<NetworkRecord> => {
  const { nimboAuth } = store.getState().app;
  const ssid = ssidList.find((otherSsid) => otherSsid.ssidName === ssidName) ?? ssidList.at(-1);
  const now = Date.now();
  const record = await networkStore.createNetwork({
    lnid,
    lgid,
    nimboUserId: getOwner(),
    networkName: isDefaultNetworkName(networkName) ? genNetworkName() : networkName,
    mainDeviceSn,
    mainProductClass,
    mainProductType: mainProductType.toUpperCase(),
    wirelessConfigId: '1',
    mainSsid: ssid?.ssidName,
    ssidPassword: ssid?.password ?? '',
    fowardType: ssid?.fowardType,
    encryptionMode: ssid?.encryptionMode ?? 'open',
    syncNimboStatus: 'NOSYNC',
    syncErrorMsg: '',
    syncNimboTime: now,
    createTime: now,
    lastAccessTime: now,
    kestroUserName: DEVICE_ADMIN_USER,
    kestroPassword,
    kestroUserToken: kestroSid,
    ...(placeDue && ({ placeDue } satisfies Partial<NetworkRecord>)),
  });
  if (nimboAuth) void pushNetworkToServer(record, nimboAuth);
  return record;
};
