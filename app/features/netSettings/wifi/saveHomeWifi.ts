import { formatHomeWifiConfig, type HomeWifiGroup, setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changeWifis } from './changeWifis';
import { type HomeWifiForm, homeSsidsOf, isOfGroup, withEdits } from './homeForm';

/** Saves one Wi-Fi of a home. `before`: as the form began; `tried` lasts as long: what it has sent. */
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
    (now) => {
      const own = formatHomeWifiConfig(now).find(({ type }) => type === group);
      const next = own ? withEdits(own, before, form, tried) : form;
      const written = homeSsidsOf(next, group, fromNimbo, now);
      const others = now.filter((ssid) => !isOfGroup(ssid, group));
      // The first one stands for the network: with it phones join when they come.
      return group === 'master' ? [...written, ...others] : [...others, ...written];
    },
    (ssidList) => {
      tried.push(form);
      return setWirelessConfig(network, fromNimbo, ssidList);
    },
  );
