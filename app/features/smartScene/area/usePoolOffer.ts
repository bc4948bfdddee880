import { useRef } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { aroundOf, offerAddresses, useGivenRange } from '#/features/sceneConfig';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { isOwnTry } from '#/model/scene/smart/vlanPools';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import type { BusinessParams } from './routes';

/** Who chooses a VLAN that has addresses already is offered these. Each VLAN is asked about once in a row. */
export const usePoolOffer = (
  params: BusinessParams,
  item: SceneBusinessItem,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const { network, initState, networkVlanDhcpList, allItemList } = params;
  const last = useRef(initState.vlan);
  const asking = useRef(false);
  const { give, giveOwn } = useGivenRange(initState, change);

  /** Whether the form waits for the user: he is asked, or has other addresses to look at. */
  const offer = (vlan: string): boolean => {
    if (vlan === last.current) return false;
    last.current = vlan;
    // What a try has left of this Wi-Fi is nobody else's.
    const own = allItemList.filter((one) => isOwnTry(one, item)).map((one) => one.vlan);
    const others = networkVlanDhcpList.filter(
      ({ vlanId }) => !isDefaultVlan(Number(vlanId)) && ![initState.vlan, ...own].includes(`${vlanId}`),
    );
    const { dhcpPosition = 'GW', ...ipRange } = transSceneIpConfig(others, { vlan, ipRange: item.ipRange });
    // Where nobody gives addresses out, devices have fixed ones.
    const { gwSviIpAddr, swSviIpAddr } = recordOf(others, vlan) ?? {};
    if (!ipRange.ipaddr && !gwSviIpAddr && !swSviIpAddr) {
      return giveOwn({ ...item, vlan }, () => aroundOf(params));
    }
    asking.current = true;
    offerAddresses(vlan, (isApply) => {
      asking.current = false;
      trackEvent(eventRecords.evApplyExistVlan, { isApply }, { network });
      if (isApply) give({ ipRange, dhcpPosition });
    });
    return true;
  };
  return { offer, isAsking: () => asking.current };
};
