import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { kestroSetWireless } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand } from '#/services/cloud/cloudCall';
import type { Ssid } from '#/services/device/wireless';
import { keepSsids, readCloudSsids } from './getWireless';
import { inGroup } from './inGroup';
import { mergeSsidLists } from './mergeSsidLists';
import { noteWritten, withOthersChanges } from './othersChanges';

/** How many SSIDs the network may have. */
export const mostSsids = ({ mixSceneData }: Pick<NetworkRecord, 'mixSceneData'>): number =>
  Constant.isIntlVersion() && (mixSceneData?.kumaApOnline ?? 0) > 0 ? 16 : 8;

const tooFew = () => new Error(I18n.t('wifi.minNumber', { number: 1 }));

const setWirelessByNimbo = async (network: NetworkRecord, ssidList: Ssid[], type: string, editData: object) => {
  const inCloud = await inGroup(network, readCloudSsids);
  if (!inCloud) throw new Error(tryLater());
  await inGroup(network, async (groupId) => {
    const list = mergeSsidLists(inCloud, withOthersChanges(groupId, inCloud, ssidList));
    // Others may have removed what the user kept.
    if (!list.length) throw tooFew();
    const most = mostSsids(network);
    if (list.length > most) throw new Error(I18n.t('wifi.maxNumber', { number: most }));
    await demand({
      via: 'direct',
      method: 'POST',
      route: Urls.nimboPath.setMutiWifi(groupId),
      data: Constant.isIntlVersion() ? { list, type, editData } : { list },
    });
    noteWritten(groupId, ssidList);
    await keepSsids(network, list, true);
  });
};

/**
 * Replaces the network's SSIDs by the edited list: those that it leaves out are gone. `type` and `editData` tell the
 * cloud what was edited. Fails with the text to show.
 */
export const setWireless = async (
  network: NetworkRecord,
  ssidList: Ssid[],
  remote = true,
  type = 'full',
  editData: object = {},
): Promise<void> => {
  if (!ssidList.length) throw tooFew();
  if (remote) await setWirelessByNimbo(network, ssidList, type, editData);
  else await kestroSetWireless(network, ssidList);
};
