import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createLnid } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import { phoneZone } from '../domain/phoneZone';
import { addToNetwork } from './addToNetwork';
import type { NewDevice, Source } from './NewDevice';

const WAY = 'scan';

/** The project that was begun around this device, and that has none yet. */
export const findBegun = ({ deviceSn }: NewDevice): NetworkRecord | undefined =>
  networkStore.queryNetwork({
    filter: ({ mainDeviceSn, createNetworkWay, syncNimboStatus, totalCount }) =>
      mainDeviceSn === deviceSn && createNetworkWay === WAY && syncNimboStatus !== 'DELETE' && !totalCount,
  })[0];

export type Project = { name: string; businessType: string };

const begin = async (device: NewDevice, { name: networkName, businessType }: Project): Promise<NetworkRecord> => {
  const begun = findBegun(device);
  if (begun) {
    if (!begun.nimboGroupId) await networkStore.updateNetwork({ lnid: begun.lnid, networkName, businessType });
    return begun;
  }
  const now = Date.now();
  return networkStore.createNetwork({
    lnid: createLnid(device.deviceSn),
    lgid: '0',
    nimboUserId: getOwner(),
    networkName,
    businessType,
    mainDeviceSn: device.deviceSn,
    mainProductClass: device.deviceModel,
    mainProductType: device.deviceType,
    syncNimboStatus: 'NOSYNC',
    createTime: now,
    lastAccessTime: now,
    timezone: phoneZone().timezone,
    isAppCreate: true,
    createNetworkWay: WAY,
  });
};

/**
 * Creates a project in the cloud, with its first device. Called again after a failure it goes on with the same one, also
 * when the application was closed in between. Fails with a text for the user.
 */
export const startProject = async (device: NewDevice, project: Project, source: Source): Promise<NetworkRecord> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) throw new Error(I18n.t('projectV2.sweepCodeAddDevTip'));
  const network = await begin(device, project);
  await pushNetworkToServer(network, nimboAuth);
  if (!network.nimboGroupId) throw new Error(network.syncErrorMsg || I18n.t('addDevice.notInCloud'));
  await addToNetwork(network, device, source);
  return network;
};
