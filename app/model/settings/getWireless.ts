import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { mainSsidOf } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, demandList } from '#/services/cloud/cloudCall';
import { kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { inGroup } from './inGroup';

/** The SSIDs as the cloud has them now; nothing when it leaves out their list. */
export const readCloudSsids = async (groupId: number): Promise<Ssid[] | undefined> => {
  const { list } = await demand<{ list: Ssid[] }>({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getWifi(groupId),
    mayLack: ['list'],
  });
  return Array.isArray(list) ? list : undefined;
};

/** Keeps the network's SSIDs on its record: by their names the phone knows whether it is at the network. */
export const keepSsids = async (network: NetworkRecord, ssidList: Ssid[], save: boolean) => {
  if (ssidList.length) await keepOnRecord(network, { ...mainSsidOf(ssidList), ssidList }, save);
};

const getWirelessByNimbo = async (network: NetworkRecord, save: boolean) => {
  const list = (await inGroup(network, readCloudSsids)) ?? [];
  await keepSsids(network, list, save);
  return list;
};

/** The SSIDs in the cloud, to change them. Fails when the cloud leaves out their list: it says nothing of what there is. */
export const demandSsids = async (network: NetworkRecord): Promise<Ssid[]> =>
  demandList(await inGroup(network, readCloudSsids));

const isProtected = ({ encryptionMode, ppskEnable }: Ssid) =>
  (encryptionMode || 'open') !== 'open' || ppskEnable === 'true';

/**
 * The SSIDs in the cloud, to set the network up anew with them. Fails when the cloud leaves out their list, or the password
 * of one that has some: it would be open to everybody afterwards.
 */
export const demandWireless = async (network: NetworkRecord): Promise<Ssid[]> => {
  const list = await demandSsids(network);
  const unread = list.find((ssid) => isProtected(ssid) && !ssid.password);
  if (unread) throw new Error(I18n.t('pageSceneConfig.passwordUnread', { name: unread.ssidName }));
  await keepSsids(network, list, true);
  return list;
};

/** The network's SSIDs; none when it has none. Fails with the text to show. */
export const getWireless = async (network: NetworkRecord, remote = true, save = false): Promise<Ssid[]> => {
  if (remote) return getWirelessByNimbo(network, save);
  const { ssidList } = await kestroGetWireless(network);
  const list = Array.isArray(ssidList) ? ssidList : [];
  await keepSsids(network, list, save);
  return list;
};
