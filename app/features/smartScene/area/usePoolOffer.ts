import { useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { existingNetworksOf, offerAddresses, rangeInsteadOfTaken, useProposedAddresses } from '#/features/sceneConfig';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { isFromFailedAttempt } from '#/model/scene/smart/businessesInVlans';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import type { BusinessParams } from './routes';
import { VlanConflict } from './saveWifi';

/**
 * Returns `offer`, to be called when the user has entered a VLAN for a Wi-Fi or wired network. If the VLAN exists
 * already, it asks him whether to take over the addresses there. Otherwise it proposes addresses that nobody else uses.
 * It does nothing if the VLAN is still the same as at the last call. `isAsking`: whether he still has to answer.
 * `leaveTaken`: to be called with the error if saving fails, which it throws again. If another user has taken the VLAN
 * and its addresses, the form gets others; the user has to choose another number himself.
 */
export const usePoolOffer = (
  params: BusinessParams,
  item: SceneBusinessItem,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const { network, initState, networkVlanDhcpList, allItemList } = params;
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
    // An earlier try may have put this Wi-Fi into the VLAN already. It doesn't count as another network.
    const triedVlans = allItemList
      .filter((business) => isFromFailedAttempt(business, item))
      .map((business) => business.vlan);
    const otherVlanRecords = networkVlanDhcpList.filter(
      ({ vlanId }) => !isDefaultVlan(Number(vlanId)) && ![initState.vlan, ...triedVlans].includes(`${vlanId}`),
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
  const leaveTaken = (error: unknown): never => {
    if (error instanceof VlanConflict) {
      const existingNetworks = existingNetworksOf({ ...params, networkVlanDhcpList: error.currentVlans });
      const ipRange = rangeInsteadOfTaken(item, error.currentVlans, existingNetworks);
      if (ipRange) change({ ipRange });
    }
    throw error;
  };
  return { offer, isAsking: () => isAsking.current, leaveTaken };
};
