import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import type { BridgeNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { networkIdOf } from '#/services/device/deviceNetwork';
import type { BridgeAccess } from '../access/BridgeAccess';
import { passwordToKeep } from '../access/newPassword';

/** Sends the project to the cloud. Without Internet, the next synchronisation does it. */
const pushProject = (network: NetworkRecord) => {
  const { nimboAuth } = store.getState().app;
  if (nimboAuth) void pushNetworkToServer(network, nimboAuth);
};

/** Stores a new project of wireless bridges on the phone, and starts to send it to the cloud. */
export const storeBridgeProject = async (
  lnid: string,
  networkName: string,
  { sysinfo, kestroPsd: kestroPassword }: BridgeAccess,
  otherFields: Partial<NetworkRecord> = {},
): Promise<NetworkRecord> => {
  const now = Date.now();
  const record = await networkStore.createNetwork({
    lnid,
    networkName,
    lgid: '0',
    isBridgeProject: true,
    nimboUserId: getOwner(),
    mainDeviceSn: sysinfo?.serial_num,
    mainProductClass: sysinfo?.product_class,
    mainProductType: sysinfo?.productType?.toUpperCase(),
    kestroUserName: DEVICE_ADMIN_USER,
    kestroPassword,
    syncNimboStatus: 'NOSYNC',
    syncErrorMsg: '',
    syncNimboTime: now,
    createTime: now,
    lastAccessTime: now,
    ...otherFields,
  });
  pushProject(record);
  return record;
};

/** Returns the project that has this id at its devices, unless it was deleted. */
export const findProject = (networkId: string): NetworkRecord | undefined =>
  networkStore.queryNetwork({
    filter: (network) => networkIdOf(network) === networkId && network.syncNimboStatus !== 'DELETE',
  })[0];

/** Without Internet, only a phone that joins bridges learns of them. */
const hasNoKnownDevice = ({ mainDeviceSn, productTypeCountList }: NetworkRecord) =>
  !mainDeviceSn && !productTypeCountList?.length;

/**
 * Returns the project that a bridge belongs to, and stores it if it is new. A project without known devices becomes a
 * bridge project.
 */
export const adoptProject = async (
  access: BridgeAccess,
  { networkId, networkName }: BridgeNetworkId,
): Promise<NetworkRecord> => {
  const knownNetwork = findProject(`${networkId}`);
  if (!knownNetwork) return storeBridgeProject(`${networkId}`, networkName, access);
  const { lnid } = knownNetwork;
  const isBridgeProject = knownNetwork.isBridgeProject || hasNoKnownDevice(knownNetwork);
  const passwordFields = passwordToKeep({ ...knownNetwork, isBridgeProject }, access.kestroPsd);
  await networkStore.updateNetwork({ lnid, isBridgeProject, ...passwordFields, lastAccessTime: Date.now() });
  return knownNetwork;
};
