import { useRef } from 'react';
import { ask } from '#/components/overlay/ask';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { recordOf, transSceneIpConfig } from '#/model/scene/smart/vlanRecords';
import type { BusinessParams } from './routes';

/** Who chooses a VLAN that has addresses already is offered these. Each VLAN is asked about once in a row. */
export const usePoolOffer = (
  { network, initState, networkVlanDhcpList }: BusinessParams,
  item: SceneBusinessItem,
  change: (fields: Partial<SceneBusinessItem>) => void,
) => {
  const last = useRef(initState.vlan);
  const asking = useRef(false);

  /** Whether the user is asked. */
  const offer = (vlan: string): boolean => {
    if (vlan === last.current) return false;
    last.current = vlan;
    const others = networkVlanDhcpList.filter(
      ({ vlanId }) => !isDefaultVlan(Number(vlanId)) && `${vlanId}` !== initState.vlan,
    );
    const { dhcpPosition = 'GW', ...ipRange } = transSceneIpConfig(others, { vlan, ipRange: item.ipRange });
    // Where nobody gives addresses out, devices have fixed ones.
    const { gwSviIpAddr, swSviIpAddr } = recordOf(others, vlan) ?? {};
    if (!ipRange.ipaddr && !gwSviIpAddr && !swSviIpAddr) return false;
    const answer = (isApply: boolean) => () => {
      asking.current = false;
      trackEvent(eventRecords.evApplyExistVlan, { isApply }, { network });
      if (isApply) change({ ipRange, dhcpPosition });
    };
    asking.current = true;
    ask({
      title: I18n.t('NetSceneSmart.takeAddresses'),
      message: I18n.t('NetSceneSmart.hasSameDhcp', { vlan }),
      buttons: [
        { text: I18n.t('NetSceneSmart.keepMine'), style: 'cancel', onPress: answer(false) },
        { text: I18n.t('NetSceneSmart.takeThem'), onPress: answer(true) },
      ],
      cancelable: false,
    });
    return true;
  };
  return { offer, isAsking: () => asking.current };
};
