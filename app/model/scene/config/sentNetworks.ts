import { businessAsConfigured, isDefaultVlan, vlanNameOf } from './cloudVlans';
import { activeItemsOf, type SceneChange } from './SceneChange';
import type { SceneDeviceConfig } from './SceneCloudConfig';
import type { SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';
import { currentWifisOf, wiredNetworksOf } from './transNimboConfigToWorkConfig';

/** The Wi-Fis and wired networks that a change leaves a network with. */
export type SentNetworks = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList'>;

/**
 * Returns the Wi-Fis and wired networks that were sent to the devices, with what other users have added, changed and
 * deleted since the page opened. `gatewayConfig`: what the gateway has got.
 */
export const sentNetworksOf = (
  { after, current }: SceneChange,
  gatewayConfig: SceneDeviceConfig | undefined,
): SentNetworks => {
  const { ssidReqs = [], vlanDhcpConfReqs = [] } = gatewayConfig ?? {};
  const source = {
    gateway: { ...current.gateway, ...gatewayConfig, nimboApSsidReqs: ssidReqs },
    vlans: [...current.vlans.filter(({ vlanId }) => isDefaultVlan(vlanId)), ...vlanDhcpConfReqs],
  };
  const wirelessList = currentWifisOf(source, after.wirelessList, after.lineNetList);
  const isSent = ({ vlan }: { vlan: string }) => source.vlans.some(({ vlanId }) => `${vlanId}` === vlan);
  const plannedNetworks = activeItemsOf(after.lineNetList)
    .filter(isSent)
    .map((network): SceneBusinessItem => {
      const vlanId = Number(network.vlan);
      const workName = vlanNameOf(source, vlanId, network.workName);
      return { ...businessAsConfigured(source, vlanId, network), workName };
    });
  const otherNetworks = wiredNetworksOf(source, [], wirelessList, []).filter(
    ({ vlan }) => !plannedNetworks.some((network) => network.vlan === vlan),
  );
  return { wirelessList, lineNetList: [...plannedNetworks, ...otherNetworks] };
};
