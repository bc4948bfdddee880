import { useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { existingNetworksOf, offerAddresses, useProposedAddresses } from '#/features/sceneConfig';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import type { BusinessParams } from './routes';

/**
 * Returns `offer`, to be called when the user has entered a VLAN for a Wi-Fi or wired network. If the VLAN exists
 * already, it asks him whether to take over the addresses there. Otherwise it proposes addresses that nobody else uses.
 * It does nothing if the VLAN is still the same as at the last call. `isAsking`: whether he still has to answer.
 */
export const usePoolOffer = (
  params: BusinessParams,
  item: SceneBusinessItem,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const { network, initState, networkVlanDhcpList } = params;
  const lastVlan = useRef<string | undefined>(initState.vlan);
  // He is asked again if he comes back from another VLAN.
  if (item.vlan !== lastVlan.current) lastVlan.current = undefined;
  const isAsking = useRef(false);
  const { setAddresses, proposeAddresses } = useProposedAddresses(initState, change);
  const propose = (vlan: string) => proposeAddresses({ ...item, vlan }, existingNetworksOf(params));

  /**
   * Asks the user whether to take over the addresses of an existing VLAN, or proposes unused ones for a new VLAN. Returns
   * true if he has to answer, or to check the new addresses, before the form goes on.
   */
  const offer = (vlan: string): boolean => {
    if (vlan === lastVlan.current) return false;
    lastVlan.current = vlan;
    const otherVlanRecords = networkVlanDhcpList.filter(
      ({ vlanId }) => !isDefaultVlan(Number(vlanId)) && `${vlanId}` !== initState.vlan,
    );
    const { dhcpPosition = 'GW', ...ipRange } = transSceneIpConfig(otherVlanRecords, { vlan, ipRange: item.ipRange });
    // A VLAN that gives out no addresses may have devices with fixed ones.
    const { gwSviIpAddr, swSviIpAddr } = recordOf(otherVlanRecords, vlan) ?? {};
    if (!ipRange.ipaddr && !gwSviIpAddr && !swSviIpAddr) return propose(vlan);
    isAsking.current = true;
    offerAddresses(vlan, (isApply) => {
      isAsking.current = false;
      trackEvent(eventRecords.evApplyExistVlan, { isApply }, { network });
      if (isApply) setAddresses(vlan, { ipRange, dhcpPosition });
      else propose(vlan);
    });
    return true;
  };
  return { offer, isAsking: () => isAsking.current };
};
