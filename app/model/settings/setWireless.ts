import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { demand } from '#/services/cloud/cloudCall';
import { kestroSetWireless, type Ssid } from '#/services/device/wireless';
import { cloudGroup } from './cloudGroup';
import { keepMainSsid, readCloudSsids } from './getWireless';
import { mergeSsidLists } from './mergeSsidLists';

/** How many SSIDs the network may have. */
export const mostSsids = ({ mixSceneData }: Pick<NetworkRecord, 'mixSceneData'>): number =>
  Constant.isIntlVersion() && (mixSceneData?.kumaApOnline ?? 0) > 0 ? 16 : 8;

const setWirelessByNimbo = async (network: NetworkRecord, ssidList: Ssid[], type: string, editData: object) => {
  const list = mergeSsidLists(await readCloudSsids(network), ssidList);
  const most = mostSsids(network);
  if (!list.length) throw new Error(I18n.t('wifi.minNumber', { number: 1 }));
  if (list.length > most) throw new Error(I18n.t('wifi.maxNumber', { number: most }));
  await demand({
    via: 'direct',
    method: 'POST',
    route: Urls.nimboPath.setMutiWifi(cloudGroup(network)),
    data: Constant.isIntlVersion() ? { list, type, editData } : { list },
  });
  keepMainSsid(network, list);
  network.ssidList = ssidList;
  await networkStore.updateNetwork(network);
};

/** Replaces the network's SSIDs by the edited list. Fails with the text to show. */
export const setWireless = async (
  network: NetworkRecord,
  ssidList: Ssid[],
  remote = true,
  type = 'full',
  editData: object = {},
): Promise<void> => {
  if (remote) await setWirelessByNimbo(network, ssidList, type, editData);
  else await kestroSetWireless(network, ssidList);
};
