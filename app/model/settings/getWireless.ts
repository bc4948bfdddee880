import { Urls } from '#/core/constants/Urls';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { demand } from '#/services/cloud/cloudCall';
import { kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { cloudGroup } from './cloudGroup';

/** The SSIDs as the cloud has them. */
export const readCloudSsids = async (network: NetworkRecord): Promise<Ssid[]> => {
  const route = Urls.nimboPath.getWifi(cloudGroup(network));
  const { list } = await demand<{ list: Ssid[] }>({ via: 'direct', method: 'GET', route });
  return Array.isArray(list) ? list : [];
};

/** The first SSID stands for the network. */
export const keepMainSsid = (network: NetworkRecord, [first]: Ssid[]): void => {
  if (!first) return;
  network.mainSsid = first.ssidName;
  network.encryptionMode = first.encryptionMode;
  network.ssidPassword = first.password;
};

/** The network's SSIDs; none when it has none. Fails with the text to show. */
export const getWireless = async (network: NetworkRecord, remote = true, save = false): Promise<Ssid[]> => {
  if (!remote) {
    const { ssidList } = await kestroGetWireless(network);
    return Array.isArray(ssidList) ? ssidList : [];
  }
  const list = await readCloudSsids(network);
  keepMainSsid(network, list);
  if (save && list.length) void networkStore.updateNetwork(network);
  return list;
};
