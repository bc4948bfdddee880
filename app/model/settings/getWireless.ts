import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { mainSsidOf } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, demandList } from '#/services/cloud/cloudCall';
import { kestroGetWireless, type Ssid } from '#/services/device/wireless';
import { inGroup } from './inGroup';

/** Returns the SSIDs that the cloud has now, or undefined if its answer lacks their list. */
export const readCloudSsids = async (groupId: number): Promise<Ssid[] | undefined> => {
  const { list } = await demand<{ list: Ssid[] }>({
    via: 'direct',
    method: 'GET',
    route: Urls.nimboPath.getWifi(groupId),
    mayLack: ['list'],
  });
  return Array.isArray(list) ? list : undefined;
};

/** Keeps the network's SSIDs on its record: the phone recognises the network by their names. */
export const keepSsids = async (network: NetworkRecord, ssidList: Ssid[], save: boolean) => {
  if (ssidList.length) await keepOnRecord(network, { ...mainSsidOf(ssidList), ssidList }, save);
};

/** Reads SSIDs and keeps them on the record. */
const readAndKeep = async (network: NetworkRecord, read: () => Promise<Ssid[]>, save = true) => {
  const ssids = await read();
  await keepSsids(network, ssids, save);
  return ssids;
};

/** Returns the SSIDs in the cloud, to change them. Throws if the answer lacks their list: there may be some. */
export const demandSsids = async (network: NetworkRecord): Promise<Ssid[]> =>
  demandList(await inGroup(network, readCloudSsids));

/** Returns the SSIDs in the cloud, and keeps them on the network's record. Throws if the answer lacks their list. */
export const readSsids = (network: NetworkRecord): Promise<Ssid[]> => readAndKeep(network, () => demandSsids(network));

const isProtected = ({ encryptionMode, ppskEnable }: Ssid) =>
  (encryptionMode || 'open') !== 'open' || ppskEnable === 'true';

/**
 * Returns the SSIDs in the cloud, to set the network up again with them. Throws if the answer lacks their list, or the
 * password of a protected one: it would be open to everybody afterwards.
 */
export const demandWireless = (network: NetworkRecord): Promise<Ssid[]> =>
  readAndKeep(network, async () => {
    const ssids = await demandSsids(network);
    const unreadSsid = ssids.find((ssid) => isProtected(ssid) && !ssid.password);
    if (unreadSsid) throw new Error(I18n.t('pageSceneConfig.passwordUnread', { name: unreadSsid.ssidName }));
    return ssids;
  });

const getWirelessByNimbo = (network: NetworkRecord, save: boolean) =>
  readAndKeep(network, async () => (await inGroup(network, readCloudSsids)) ?? [], save);

const getWirelessOnSite = (network: NetworkRecord, save: boolean) =>
  readAndKeep(
    network,
    async () => {
      const { ssidList } = await kestroGetWireless(network);
      return Array.isArray(ssidList) ? ssidList : [];
    },
    save,
  );

/** The network's SSIDs; none when it has none. Fails with the text to show. */
export const getWireless = async (network: NetworkRecord, remote = true, save = false): Promise<Ssid[]> =>
  (remote ? getWirelessByNimbo : getWirelessOnSite)(network, save);
