import { I18n } from '#/core/text/I18n';
import { formatHomeWifiConfig, type HomeWifiGroup, setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changeWifis } from './changeWifis';
import { type HomeWifiForm, homeSsidsOf, withEdits } from './homeForm';
import { sameSsid } from './ssids';

/** Saves a home's Wi-Fi. `before`: the form as it was opened. `tried`: what it has sent, to which this adds. */
export const saveHomeWifi = (
  network: NetworkRecord,
  fromNimbo: boolean,
  group: HomeWifiGroup['type'],
  before: HomeWifiForm,
  form: HomeWifiForm,
  tried: HomeWifiForm[] = [],
): Promise<void> =>
  changeWifis(
    network,
    fromNimbo,
    (currentSsids) => {
      const currentGroup = formatHomeWifiConfig(currentSsids).find(({ type }) => type === group);
      const nextForm = currentGroup ? withEdits(currentGroup, before, form, tried) : form;
      const written = homeSsidsOf(nextForm, group, fromNimbo, currentSsids);
      // Other Wi-Fis may have numbers of this group. The form doesn't show them, so they stay.
      const otherSsids = currentSsids.filter(
        (ssid) => !currentGroup?.ssidList.some((otherSsid) => sameSsid(otherSsid, ssid)),
      );
      const inTheWay = otherSsids.find((ssid) => written.some((otherSsid) => sameSsid(otherSsid, ssid)));
      if (inTheWay) throw new Error(I18n.t('netInfo.noSecondName', { name: inTheWay.ssidName }));
      // The first SSID is the network's main one, which phones join.
      return group === 'master' ? [...written, ...otherSsids] : [...otherSsids, ...written];
    },
    (ssidList) => {
      tried.push(form);
      return setWirelessConfig(network, fromNimbo, ssidList);
    },
  );
