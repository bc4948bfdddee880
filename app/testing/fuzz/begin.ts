import { inGroup } from '#/model/settings/inGroup';
import { networkOf } from '#/model/signIn.fixture';
import { getSmartSceneVlanInfo } from '#/services/cloud/smartScene';
import { configSmartSceneAcl, configSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { isSwitch, switchSettingsOf } from '../../../simulator/site/switches';
import type { Simulator } from '../../../simulator/start';
import { welcomeGuests } from '../faultInjection/places';
import { networkStateOf } from './networkState';

/**
 * Sets up a network completely: its VLANs have addresses and pass the switches, and guests can't reach other networks.
 */
export const setUpNetwork = async ({ world }: Simulator, lnid: string): Promise<void> => {
  welcomeGuests(world, lnid);
  const network = networkOf({ world } as Simulator, lnid);
  const { data = [] } = await getSmartSceneVlanInfo(network.nimboGroupId, true);
  const pools = data.filter(({ vlanId }) => vlanId > 1);
  for (const pool of pools) await inGroup(network, (groupId) => configSmartSceneVlanInfo(groupId, pool));
  const guestVlans = networkStateOf(world, lnid).wifis.flatMap(({ isGuests, vlan }) =>
    isGuests && vlan > 1 ? [vlan] : [],
  );
  if (guestVlans.length) {
    await inGroup(network, (groupId) => configSmartSceneAcl({ groupId, enable: true, vlanList: guestVlans }));
  }
  const vlans = pools.map(({ vlanId }) => vlanId);
  for (const device of world.devices) {
    if (device.networkId !== lnid || !isSwitch(device) || switchSettingsOf(device).vlanMode === 'FOOL') continue;
    switchSettingsOf(device).vlans = [1, ...vlans];
    for (const port of device.ports) port.tagged = [...vlans];
  }
};
