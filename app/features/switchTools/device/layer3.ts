import { askSwitch } from '#/model/switch/askSwitch';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import { callInTenant } from '#/services/cloud/tenants';
import { getL3InterfaceInfoNimbo, type L3Interface } from '#/services/switch/cloud/layer3';
import type { RouteAbility } from '#/services/switch/SwitchPort';
import { getL3InterfaceInfo } from '#/services/switch/webApi/switchReads';

type Switch = SwitchTarget & { routeAbility?: RouteAbility };

/** `vlanid`: the switch's own name for `vlan`. */
type Interface = L3Interface & { vlanid?: number | string };

const readInterfaces = async ({ network, item, fromNimbo, routeAbility }: Switch): Promise<Interface[]> => {
  if (!routeAbility?.isSupport) return [];
  if (fromNimbo) {
    const reply = await callInTenant(network, () => getL3InterfaceInfoNimbo(item.serialNumber));
    return (reply.success && reply.data) || [];
  }
  return (await askSwitch({ network, item }, getL3InterfaceInfo)).data?.list ?? [];
};

/**
 * Returns the VLANs and groups with a layer-3 interface, or none if they can't be read: the switch itself refuses to
 * delete them.
 */
export const readRouted = async (device: Switch) => {
  const interfaces = await readInterfaces(device);
  return {
    vlans: interfaces.filter(({ iftype }) => iftype === 'svi').map(({ vlanid, vlan }) => Number(vlanid ?? vlan)),
    groups: interfaces.filter(({ iftype }) => iftype === 'ap').map(({ lpid }) => Number(lpid)),
  };
};
