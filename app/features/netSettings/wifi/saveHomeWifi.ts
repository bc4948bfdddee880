import { I18n } from '#/core/text/I18n';
import { formatHomeWifiConfig, type HomeWifiGroup, setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { changeWifis } from './changeWifis';
import { type HomeWifiForm, homeSsidsOf, withEdits } from './homeForm';
import { sameSsid } from './ssids';

/**
 * Saves the form for one of a home's Wi-Fis (`groupType`), and keeps what other users have changed since it was opened
 * (`before`). Throws if they have changed the same fields. `earlierTries`: the versions of the form that were sent
 * already. This one is added to them.
 */
export const saveHomeWifi = (
  network: NetworkRecord,
  fromNimbo: boolean,
  groupType: HomeWifiGroup['type'],
  before: HomeWifiForm,
  form: HomeWifiForm,
  earlierTries: HomeWifiForm[] = [],
): Promise<void> => {
  const edit = (currentSsids: Ssid[]) => {
    const currentGroup = formatHomeWifiConfig(currentSsids).find(({ type }) => type === groupType);
    const nextForm = currentGroup ? withEdits(currentGroup, before, form, earlierTries) : form;
    const groupSsids = homeSsidsOf(nextForm, groupType, fromNimbo, currentSsids);

    // Other Wi-Fis may have numbers of this group. The form doesn't show them, so they stay.
    const isIn = (ssidList: Ssid[], ssid: Ssid) => ssidList.some((otherSsid) => sameSsid(otherSsid, ssid));
    const otherSsids = currentSsids.filter((ssid) => !isIn(currentGroup?.ssidList ?? [], ssid));
    const ssidInTheWay = otherSsids.find((ssid) => isIn(groupSsids, ssid));
    if (ssidInTheWay) throw new Error(I18n.t('netInfo.noSecondName', { name: ssidInTheWay.ssidName }));
    // The first SSID is the network's main one, which phones join.
    return groupType === 'master' ? [...groupSsids, ...otherSsids] : [...otherSsids, ...groupSsids];
  };
  const send = (ssidList: Ssid[]) => {
    earlierTries.push(form);
    return setWirelessConfig(network, fromNimbo, ssidList);
  };
  return changeWifis(network, fromNimbo, edit, send);
};
