import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { kestroSetWireless } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed, send } from '#/services/cloud/cloudCall';
import { hasSessionEnded } from '#/services/device/DeviceError';
import type { Radio, Ssid } from '#/services/device/wireless';
import { getWireless, keepSsids } from './getWireless';
import { inGroup } from './inGroup';

type GroupType = 'master' | 'guest' | 'smart';

/** One Wi-Fi of a home: an SSID on both bands, or one for each. */
export type HomeWifiGroup = {
  type: GroupType;
  /** Its title. */
  text: string;
  /** At least one of its SSIDs is on. */
  isOpen: boolean;
  isDualfrequency: boolean;
  /** One band has no SSID yet. */
  isNeedAdd: boolean;
  ssidList: Ssid[];
};

/** The code of every failure, unless the cloud's answer has one. */
const FAILED = -1001;
type Failure = { code: typeof FAILED; msg: string; isUnanswered?: true; isSessionOver?: true };

const failure = (error: unknown): Failure => {
  const { msg, isUnanswered } = failed(error);
  const isSessionOver = hasSessionEnded(error);
  return { code: FAILED, msg, ...(isUnanswered && { isUnanswered }), ...(isSessionOver && { isSessionOver }) };
};

/** In a home, the number of an SSID decides its group. */
const groupTypes: Record<string, GroupType | undefined> = {
  1: 'master',
  2: 'master',
  3: 'smart',
  4: 'smart',
  7: 'guest',
  8: 'guest',
};

const isOnBoth = ({ relatedRadio }: Ssid) => !!relatedRadio?.includes('1,2');

const newGroup = (type: GroupType): HomeWifiGroup => ({
  type,
  text: I18n.t(`netInfo.${type}Wifi`),
  isOpen: false,
  isDualfrequency: true,
  isNeedAdd: true,
  ssidList: [],
});

/**
 * Adds an SSID to the group that the page shows as one Wi-Fi. If an SSID of the group is on both bands, the group keeps
 * only that one. Otherwise it has an SSID for each band, and `isNeedAdd` says whether one is still missing.
 */
const addTo = (group: HomeWifiGroup, ssid: Ssid) => {
  // Some devices keep "1, 2" for both bands.
  if (ssid.relatedRadio) ssid.relatedRadio = ssid.relatedRadio.replaceAll(' ', '');
  group.isOpen ||= ssid.enable === 'true';
  group.ssidList.push(ssid);
  group.isDualfrequency = group.ssidList.some(isOnBoth);
  const [firstSsid, secondSsid] = group.ssidList;
  if (group.isDualfrequency) {
    group.ssidList = group.ssidList.filter(isOnBoth).slice(0, 1);
  } else if (firstSsid && secondSsid && firstSsid.relatedRadio === secondSsid.relatedRadio) {
    // Two SSIDs that name the same band are shown as one for each.
    firstSsid.relatedRadio = '1';
    secondSsid.relatedRadio = '2';
  }
  group.isNeedAdd = !group.isDualfrequency && group.ssidList.length < 2;
};

/** Sorts the SSIDs into the three groups, in the order in which they are shown. Leaves out those with other numbers. */
export const formatHomeWifiConfig = (
  ssidList: Ssid[],
  groupOf = ({ wlanId }: Ssid): GroupType | undefined => groupTypes[`${wlanId}`],
): HomeWifiGroup[] => {
  const groups = (['master', 'guest', 'smart'] as const).map(newGroup);
  for (const ssid of [...ssidList].sort((a, b) => Number(a.wlanId) - Number(b.wlanId))) {
    const group = groups.find(({ type }) => type === groupOf(ssid));
    if (group) addTo(group, ssid);
  }
  for (const { ssidList: list } of groups)
    list.sort((a, b) => ((a.relatedRadio ?? '') < (b.relatedRadio ?? '') ? -1 : 1));
  return groups;
};

/** `fromNimbo`: from the cloud, which also updates the SSIDs on the stored record. */
export const getWirelessListInfo = async (
  network: NetworkRecord,
  fromNimbo = false,
): Promise<{ code: 0; ssidList: Ssid[] } | Failure> => {
  try {
    return { code: 0, ssidList: await getWireless(network, fromNimbo, fromNimbo) };
  } catch (error) {
    return failure(error);
  }
};

export const getHomeWifiConfig = async (
  network: NetworkRecord,
  fromNimbo: boolean,
): Promise<{ code: 0; ssidConfig: HomeWifiGroup[] } | Failure> => {
  const answer = await getWirelessListInfo(network, fromNimbo);
  return answer.code === 0 ? { code: 0, ssidConfig: formatHomeWifiConfig(answer.ssidList) } : answer;
};

/**
 * Replaces the network's Wi-Fis by this list, exactly as it is, through the cloud (`fromNimbo`) or on site.
 * `setWireless` is for lists that others may edit meanwhile. Never throws: `code` is 0 if all went well.
 */
export const setWirelessConfig = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  ssidList: Ssid[],
  radioList: Radio[] = [],
): Promise<{ code: number; msg: string; isUnanswered?: true }> => {
  try {
    if (fromNimbo) {
      const data: { list: Ssid[] } = { list: ssidList };
      const { code, msg = '' } = await inGroup(network, (groupId) =>
        send({ via: 'direct', method: 'POST', route: Urls.nimboPath.setMutiWifi(groupId), data }),
      );
      if (code === undefined) return { code: FAILED, msg, isUnanswered: true };
      if (code === 0) await keepSsids(network, ssidList, true);
      return { code, msg };
    }
    await kestroSetWireless(network, ssidList, radioList);
    return { code: 0, msg: '' };
  } catch (error) {
    return failure(error);
  }
};
