import { hasPorts } from '#/model/scene/config/hiddenWiredNetworks';
import type { SceneChange } from '#/model/scene/config/SceneChange';
import { portsOf, type SceneSwitch } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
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
export const noneGwVlansOf = (
  { before, wirelessList }: Pick<SceneState, 'before' | 'wirelessList'>,
  current: SceneChange['current'],
) => {
  /** Whether another user has put a Wi-Fi into its VLAN. Both may have moved the same one there. */
  const isMovedByOthers = (wifi: SceneBusinessItem) => {
    const oldWifi = findWifi(before.wirelessList, wifi);
    return !oldWifi || ![oldWifi, findWifi(wirelessList, wifi)].some((item) => item?.vlan === wifi.vlan);
  };
  const movedWifis = noneGwWifisOf(current).filter(isMovedByOthers);
  const wifiVlans = movedWifis.map(({ vlan }) => ({ vlanId: Number(vlan), desc: '' }));
  return {
    currentVlans: [...current.vlans.filter(hasPorts), ...wifiVlans],
    // The page doesn't list other users' wired networks, so their VLANs stay taken until it is opened again.
    shownVlans: portVlansOf(before.loqDevList),
  };
};
