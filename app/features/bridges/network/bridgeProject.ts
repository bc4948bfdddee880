import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { isGone } from '#/model/sync/deleteRemoved';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import { route, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { destroyMasterDeviceWebTunnel } from '#/services/cloud/webTunnels';
import type { BridgeNetworkId } from '#/services/device/bridges/bridgeDocuments';
import type { BridgeAccess } from '../access/BridgeAccess';
import { passwordToKeep } from '../access/newPassword';

/** The record of a project that is made of bridges, as it begins. */
const beginning = (
  lnid: string,
  networkName: string,
  { sysinfo, kestroPsd: kestroPassword }: BridgeAccess,
): NetworkRecord => {
  const now = Date.now();
  return {
    ...{ lnid, networkName, lgid: '0', isBridgeProject: true, nimboUserId: getOwner() },
    mainDeviceSn: sysinfo?.serial_num,
    mainProductClass: sysinfo?.product_class,
    mainProductType: sysinfo?.productType?.toUpperCase(),
    ...{ kestroUserName: DEVICE_ADMIN_USER, kestroPassword },
    ...{ syncNimboStatus: 'NOSYNC', syncErrorMsg: '', syncNimboTime: now, createTime: now, lastAccessTime: now },
  };
};

/** Hands the project to the cloud; without Internet the next synchronisation does. */
export const pushProject = (network: NetworkRecord) => {
  const { nimboAuth } = store.getState().app;
  if (nimboAuth) void pushNetworkToServer(network, nimboAuth);
};

/** The project that a bridge says it belongs to. One that the phone knows stays what it is. */
export const adoptProject = async (
  access: BridgeAccess,
  { networkId, networkName }: BridgeNetworkId,
): Promise<NetworkRecord> => {
  const lnid = `${networkId}`;
  const [known] = networkStore.queryNetwork({
    filter: (one) => one.lnid === lnid && one.syncNimboStatus !== 'DELETE',
  });
  if (known) {
    await networkStore.updateNetwork({ lnid, ...passwordToKeep(known, access.kestroPsd), lastAccessTime: Date.now() });
    return known;
  }
  const record = await networkStore.createNetwork(beginning(lnid, networkName, access));
  pushProject(record);
  return record;
};

/** Begins a project for new bridges. Until they are told, only the phone knows of it. */
export const beginProject = (
  { lnid, ssidList }: Pick<NetworkRecord, 'lnid' | 'ssidList'>,
  name: string,
  access: BridgeAccess,
): Promise<NetworkRecord> =>
  networkStore.createNetwork({
    ...{ ...beginning(lnid, name, access), ssidList },
    ...{ isAppCreate: true, createNetworkWay: 'local' },
  });

/** Whether the cloud has let go of the project, and of what its bridges were told. */
const dropInCloud = async (network: NetworkRecord) => {
  const { lnid } = network;
  const address = route`/service/api/ovra/app/network/${lnid}?clear_config=true&access_token=`;
  const ask = () => send({ method: 'DELETE', route: address, data: {}, timeout: 5000 });
  return isGone(await withTenant(network, ask, { anew: true }));
};

/** Takes a project back that could not be finished. What the cloud doesn't hear now, the next synchronisation tells it. */
export const doDeleteNetwork = async (network: NetworkRecord): Promise<void> => {
  await destroyMasterDeviceWebTunnel();
  const { lnid, isSent, nimboGroupId } = network;
  if (isSent || nimboGroupId) {
    await networkStore.updateNetwork({ lnid, syncNimboStatus: 'DELETE' });
    const isDropped = await dropInCloud(network).catch((error) => {
      console.log('an unfinished project is still in the cloud:', error);
      return false;
    });
    if (!isDropped) return;
  }
  await networkStore.deleteNetwork(lnid);
};
