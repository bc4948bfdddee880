import { hasPorts } from '#/model/scene/config/hiddenWiredNetworks';
import type { SceneChange } from '#/model/scene/config/SceneChange';
import { portsOf, type SceneSwitch } from '#/model/scene/config/SceneSwitch';
import { findWifi } from './currentWifis';
import { businessOf } from './loadNoneGw';
import type { SceneState } from './sceneState';

/** Returns a record for each port of the switches, with its VLAN. */
export const portVlansOf = (switches: SceneSwitch[]) =>
  switches.flatMap((device) =>
    portsOf(device).map(({ port, vlan }) => {
      const swPortList = [{ sn: device.serialNumber, list: [port] }];
      return { vlanId: Number(vlan) || 1, desc: '', swPortList };
    }),
  );

/** Returns the Wi-Fis that a network without a gateway has now. */
export const noneGwWifisOf = ({ gateway }: SceneChange['current']) => (gateway.nimboApSsidReqs ?? []).map(businessOf);

/**
 * Returns the VLANs that a network without a gateway uses now, and those when the page opened. Without a gateway, only
 * its ports and Wi-Fis tell them.
 */
export const noneGwVlansOf = ({ before }: Pick<SceneState, 'before'>, current: SceneChange['current']) => {
  const newWifis = noneGwWifisOf(current).filter((wifi) => !findWifi(before.wirelessList, wifi));
  const wifiVlans = newWifis.map(({ vlan }) => ({ vlanId: Number(vlan), desc: '' }));
  return {
    currentVlans: [...current.vlans.filter(hasPorts), ...wifiVlans],
    // The page doesn't list other users' wired networks, so their VLANs stay taken until it is opened again.
    shownVlans: portVlansOf(before.loqDevList),
  };
};
