import { isDefaultVlan } from './cloudVlans';
import {
  activeItemsOf,
  type Business,
  type SceneChange,
  type SceneView,
  wiredNetworksAndTelevisionOf,
} from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem } from './SceneWorkConfig';

// A Wi-Fi and a wired network can share a VLAN. The page of a scene then shows only the Wi-Fi.

export const hasPorts = ({ swPortList, vuVlanPortList }: SceneVlanDhcpConf) =>
  !!swPortList?.some(({ list }) => list?.length) || !!vuVlanPortList?.[0]?.port.some((mark) => `${mark}` === '-1');

/**
 * Returns the wired networks in VLANs of Wi-Fis. The page shows only the Wi-Fi; if that moves or is deleted, they keep
 * their VLAN with its settings.
 */
export const hiddenWiredNetworksOf = (before: SceneView, vlans: SceneVlanDhcpConf[]): SceneBusinessItem[] => {
  const wifis = activeItemsOf(before.wirelessList);
  const otherBusinesses = wiredNetworksAndTelevisionOf(before);
  return vlans.flatMap((row): SceneBusinessItem | SceneBusinessItem[] => {
    const isInVlan = ({ vlan }: Business) => Number(vlan) === row.vlanId;
    const wifi = wifis.find(isInVlan);
    if (!wifi || otherBusinesses.some(isInVlan) || isDefaultVlan(row.vlanId) || !hasPorts(row)) return [];
    return { ...wifi, workType: 'lineNet', key: `cables ${row.vlanId}`, keyId: -row.vlanId };
  });
};

/**
 * Adds to the user's change the wired networks that the page doesn't show, because each shares a VLAN with a Wi-Fi. So
 * they keep their VLAN and its name when the Wi-Fi leaves it.
 */
export const withHiddenWiredNetworks = (change: SceneChange): SceneChange => {
  const wiredNetworks = hiddenWiredNetworksOf(change.before, change.current.vlans);
  const withWiredNetworks = (view: SceneView): SceneView => ({
    ...view,
    lineNetList: [...view.lineNetList, ...wiredNetworks],
  });
  /** A Wi-Fi that leaves them can't take the name of their VLAN along. */
  const withOwnName = (wifi: SceneBusinessItem): SceneBusinessItem => {
    const hasLeftWiredNetworks = wiredNetworks.some(
      ({ workName, vlan }) => workName === wifi.workName && vlan !== wifi.vlan,
    );
    return hasLeftWiredNetworks ? { ...wifi, workName: wifi.wireCfg.ssidName } : wifi;
  };
  const wirelessList = change.after.wirelessList.map(withOwnName);
  return {
    ...change,
    before: withWiredNetworks(change.before),
    after: { ...withWiredNetworks(change.after), wirelessList },
  };
};
