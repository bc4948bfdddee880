import { dnsFor } from '../needs/addresses';
import { isUntouched } from './changedPorts';
import { isDefaultVlan, rangeOf } from './cloudVlans';
import { televisionVlanOf, vlanRowOf } from './pushRows';
import { allBusinessesOf, type Business, haveSame, pairsOf, type SceneChange, type SceneView } from './SceneChange';
import type { SceneSsidReq, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { IptvItem, SceneBusinessItem } from './SceneWorkConfig';

const ADDRESS_FIELDS = ['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd'] as const;

/**
 * Returns a new VLAN with the DNS server of the business's old one and, if it keeps its range, the addresses. The names
 * of these fields begin with "gw" for gateways and "sw" for switches.
 */
const withAddressesOf = (oldVlan: SceneVlanDhcpConf, newVlan: SceneVlanDhcpConf, keepsRange: boolean) => {
  const [side, otherSide] = 'swDhcpPoolSn' in newVlan ? (['sw', 'gw'] as const) : (['gw', 'sw'] as const);
  const oldSide = oldVlan[`${side}SviIpAddr`] ? side : otherSide;
  const vlan: SceneVlanDhcpConf = { ...newVlan };
  if (keepsRange) for (const field of ADDRESS_FIELDS) vlan[`${side}${field}`] = oldVlan[`${oldSide}${field}`];
  // A switch is no DNS server.
  const ownAddress = side === 'gw' ? vlan.gwSviIpAddr : undefined;
  vlan[`${side}Dns`] = dnsFor(oldVlan[`${oldSide}Dns`], oldVlan[`${oldSide}SviIpAddr`], ownAddress);
  return vlan;
};

/**
 * Whether a business that joins a VLAN takes its addresses. It may bring its own only if no other business is there.
 */
const takesAddressesOf = (existingVlan: SceneVlanDhcpConf, newBusiness: Business, after: SceneView) => {
  const isShared = allBusinessesOf(after).some(
    ({ keyId, vlan }) => keyId !== newBusiness.keyId && vlan === newBusiness.vlan,
  );
  const isSameRange = haveSame(rangeOf(existingVlan), newBusiness.ipRange, 'ipaddr', 'netMask', 'ipNum');
  return newBusiness.key === 'iptv' || isShared || isSameRange;
};

/** Whether the same device gives a business's clients their addresses. */
const hasSameServer = (oldBusiness: Business, newBusiness: Business) =>
  haveSame(oldBusiness as SceneBusinessItem, newBusiness as SceneBusinessItem, 'dhcpPosition');

/**
 * Returns the VLAN of a Wi-Fi or wired network after the user's change, with its addresses and the device that gives
 * them out. What he hasn't changed stays as the devices have it. `oldBusiness`, `newBusiness`: the Wi-Fi or wired
 * network before and after; a new one has no `oldBusiness`. `existingVlan`: the VLAN that the devices already have
 * under the new number, if any.
 */
const vlanAfter = (
  { after, current }: SceneChange,
  oldBusiness: Business | undefined,
  newBusiness: Business,
  existingVlan: SceneVlanDhcpConf | undefined,
): SceneVlanDhcpConf => {
  const keepsServer = !oldBusiness || hasSameServer(oldBusiness, newBusiness);
  const staysInVlan = !oldBusiness || haveSame(oldBusiness, newBusiness, 'vlan');
  const keepsRange = oldBusiness
    ? haveSame(oldBusiness, newBusiness, 'ipRange')
    : !existingVlan || takesAddressesOf(existingVlan, newBusiness, after);
  // A new name, or another business in the VLAN, doesn't change its addresses.
  if (existingVlan && keepsServer && staysInVlan && keepsRange) return { ...existingVlan, desc: newBusiness.workName };

  const newVlan =
    newBusiness.key === 'iptv'
      ? televisionVlanOf(newBusiness as IptvItem, current.gateway.sn)
      : vlanRowOf(newBusiness as SceneBusinessItem);
  const oldVlan = current.vlans.find(({ vlanId }) => !isDefaultVlan(vlanId) && vlanId === Number(oldBusiness?.vlan));
  const vlan = oldVlan ? withAddressesOf(oldVlan, newVlan, keepsRange) : newVlan;
  if (existingVlan?.vuxLanMac) vlan.vuxLanMac = existingVlan.vuxLanMac;
  if (keepsServer) return vlan;
  // Without a serial number, the cloud chooses the switch that gives out the addresses.
  return 'swDhcpPoolSn' in newVlan ? { ...vlan, swDhcpPoolSn: '' } : { ...vlan, gwDhcpPoolSn: current.gateway.sn };
};

/**
 * Returns all VLANs of the network after the user's change, except the default one. Leaves out those that nothing uses
 * any more. VLANs that the user hasn't changed stay as the devices have them now. `ssids`: the Wi-Fis after the change.
 */
export const vlansAfter = (change: SceneChange, ssids: SceneSsidReq[]): SceneVlanDhcpConf[] => {
  const { before, after, current } = change;
  const hasBusiness = (view: SceneView, vlanId: number) =>
    allBusinessesOf(view).some(({ vlan }) => Number(vlan) === vlanId);
  const hasWifi = (vlanId: number) => ssids.some((ssid) => ssid.vlanId === vlanId);
  const losesItsUse = (vlanId: number) =>
    hasBusiness(before, vlanId) && !hasBusiness(after, vlanId) && !hasWifi(vlanId);
  let vlans = current.vlans.filter(({ vlanId }) => !isDefaultVlan(vlanId) && !losesItsUse(vlanId));

  for (const { oldBusiness, newBusiness } of pairsOf(allBusinessesOf(before), allBusinessesOf(after))) {
    const number = Number(newBusiness?.vlan);
    if (!newBusiness || isDefaultVlan(number)) continue;
    const existingVlan = vlans.find(({ vlanId }) => vlanId === number);
    if (existingVlan) {
      const isUnchanged =
        oldBusiness &&
        haveSame(oldBusiness, newBusiness, 'vlan', 'ipRange', 'workName') &&
        hasSameServer(oldBusiness, newBusiness);
      if (isUnchanged) continue;
    } else if (isUntouched(change, oldBusiness, newBusiness)) {
      // The gateway may lack a Wi-Fi's VLAN.
      continue;
    }
    vlans = vlans.filter((vlan) => vlan !== existingVlan);
    vlans.push(vlanAfter(change, oldBusiness, newBusiness, existingVlan));
  }
  return vlans;
};
