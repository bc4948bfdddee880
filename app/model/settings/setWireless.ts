import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { kestroSetWireless } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand } from '#/services/cloud/cloudCall';
import type { Ssid } from '#/services/device/wireless';
import { demandSsids, keepSsids } from './getWireless';
import { inGroup } from './inGroup';
import { mergeSsidLists } from './mergeSsidLists';
import { mostSsids } from './ssidNumbers';

/** Throws if the list is too long. `count`: how many SSIDs the network has; too many can only become fewer. */
const demandRoom = (network: NetworkRecord, list: Ssid[], count: number) => {
  const number = mostSsids(network);
  if (list.length <= number || list.length < count) return;
  throw new Error(count > number ? I18n.t('wifi.tooMany', { count, number }) : I18n.t('wifi.maxNumber', { number }));
};

/** Tells the cloud which SSID was edited. */
type SsidEdit = { operation?: 'add' | 'edit' | 'delete'; wlanId?: number | string; ssidId?: number | string };

const setWirelessByNimbo = async (network: NetworkRecord, list: Ssid[], type: string, editData: SsidEdit) => {
  await inGroup(network, (groupId) =>
    demand({
      via: 'direct',
      method: 'POST',
      route: Urls.nimboPath.setMutiWifi(groupId),
      data: Constant.isIntlVersion() ? { list, type, editData } : { list },
    }),
  );
  await keepSsids(network, list, true);
};

/**
 * Replaces the network's SSIDs by the edited list. `type` and `editData` tell the cloud what was edited. `before`: the
 * SSIDs that the list was made from, if they have just been read. Throws with the text to show.
 */
export const setWireless = async (
  network: NetworkRecord,
  ssidList: Ssid[],
  remote = true,
  type = 'full',
  editData: SsidEdit = {},
  before?: Ssid[],
): Promise<void> => {
  if (!ssidList.length) throw new Error(I18n.t('wifi.minNumber', { number: 1 }));
  if (!remote) return void (await kestroSetWireless(network, ssidList));
  const currentSsids = before ?? (await demandSsids(network));
  const newSsids = mergeSsidLists(currentSsids, ssidList);
  demandRoom(network, newSsids, currentSsids.length);
  await setWirelessByNimbo(network, newSsids, type, editData);
};
