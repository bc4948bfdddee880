import { Urls } from '#/core/constants/Urls';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { mainSsidOf } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand } from '#/services/cloud/cloudCall';
import { kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { inGroup } from './inGroup';
import { asRead } from './othersChanges';

/** The SSIDs as the cloud has them now; nothing when it leaves out their list. */
export const readCloudSsids = async (groupId: number): Promise<Ssid[] | undefined> => {
  const { list } = await demand<{ list: Ssid[] }>({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getWifi(groupId),
  });
  return Array.isArray(list) ? list : undefined;
};

const getWirelessByNimbo = (network: NetworkRecord, save: boolean) =>
  inGroup(network, async (groupId) => {
    const list = asRead(groupId, (await readCloudSsids(groupId)) ?? []);
    if (list.length) await keepOnRecord(network, mainSsidOf(list), save);
    return list;
  });

/** The network's SSIDs; none when it has none. Fails with the text to show. */
export const getWireless = async (network: NetworkRecord, remote = true, save = false): Promise<Ssid[]> => {
  if (remote) return getWirelessByNimbo(network, save);
  const { ssidList } = await kestroGetWireless(network);
  const list = Array.isArray(ssidList) ? ssidList : [];
  if (list.length) await keepOnRecord(network, mainSsidOf(list), save);
  return asRead(network.lnid, list);
};
