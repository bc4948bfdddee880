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

/** Hands the project to the cloud; without Internet the next synchronisation does. */
const pushProject = (network: NetworkRecord) => {
  const { nimboAuth } = store.getState().app;
  if (nimboAuth) void pushNetworkToServer(network, nimboAuth);
};

/** Stores a project that is made of bridges. */
export const storeBridgeProject = async (
  lnid: string,
  networkName: string,
  { sysinfo, kestroPsd: kestroPassword }: BridgeAccess,
  more: Partial<NetworkRecord> = {},
): Promise<NetworkRecord> => {
  const now = Date.now();
  const record = await networkStore.createNetwork({
    ...{ lnid, networkName, lgid: '0', isBridgeProject: true, nimboUserId: getOwner() },
    mainDeviceSn: sysinfo?.serial_num,
    mainProductClass: sysinfo?.product_class,
    mainProductType: sysinfo?.productType?.toUpperCase(),
    ...{ kestroUserName: DEVICE_ADMIN_USER, kestroPassword },
    ...{ syncNimboStatus: 'NOSYNC', syncErrorMsg: '', syncNimboTime: now, createTime: now, lastAccessTime: now },
    ...more,
  });
  pushProject(record);
  return record;
};

/** The project whose devices hold this id, unless it was deleted. */
export const findProject = (networkId: string): NetworkRecord | undefined =>
  networkStore.queryNetwork({
    filter: (one) => networkIdOf(one) === networkId && one.syncNimboStatus !== 'DELETE',
  })[0];

/** Bridges without Internet tell only who comes to them: until then their project looks like one that has no devices. */
const isUnheardOf = ({ mainDeviceSn, productTypeCountList }: NetworkRecord) =>
  !mainDeviceSn && !productTypeCountList?.length;

/** The project that a bridge says it belongs to. One whose devices the phone knows stays what it is. */
export const adoptProject = async (
  access: BridgeAccess,
  { networkId, networkName }: BridgeNetworkId,
): Promise<NetworkRecord> => {
  const known = findProject(`${networkId}`);
  if (!known) return storeBridgeProject(`${networkId}`, networkName, access);
  const { lnid } = known;
  const isBridgeProject = known.isBridgeProject || isUnheardOf(known);
  const learned = passwordToKeep({ ...known, isBridgeProject }, access.kestroPsd);
  await networkStore.updateNetwork({ lnid, isBridgeProject, ...learned, lastAccessTime: Date.now() });
  return known;
};
