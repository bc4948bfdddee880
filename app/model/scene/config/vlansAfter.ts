import { CompareTwoObj } from '#/core/helpers/data';
import { dnsFor } from '../needs/addresses';
import { isDefaultVlan, rangeOf } from './cloudVlans';
import { televisionVlanOf, vlanRowOf } from './pushRows';
import { allBusinessesOf, type Business, haveSame, pairsOf, type SceneChange } from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem } from './SceneWorkConfig';

/** Returns what the form of a Wi-Fi, a wired network or television says about its VLAN and addresses. */
const vlanSettingsOf = (business: Business) => {
  const { vlan, ipRange } = business;
  return { vlan, ipRange, ...('workType' in business && { dhcpPosition: business.dhcpPosition }) };
};

const hasSameVlanSettings = (oldBusiness: Business | undefined, business: Business) =>
  !!oldBusiness && CompareTwoObj(vlanSettingsOf(oldBusiness), vlanSettingsOf(business));

/** Whether a VLAN already has the addresses of the form, from the same device. */
const hasAddressesOf = (vlan: SceneVlanDhcpConf, { ipRange, dhcpPosition }: SceneBusinessItem): boolean =>
  haveSame(rangeOf(vlan), ipRange, 'ipaddr', 'netMask', 'ipNum') && dhcpPosition === (vlan.swDhcpPoolSn ? 'SW' : 'GW');

/**
 * Returns the VLAN of a new or changed business (a Wi-Fi, a wired network or television). `existingVlan`: the VLAN that
 * the devices already have under its number, if any.
 */
const vlanAfter = (
  { current }: SceneChange,
  oldBusiness: Business | undefined,
  business: Business,
  existingVlan: SceneVlanDhcpConf | undefined,
): SceneVlanDhcpConf => {
  const isTelevision = !('workType' in business);
  // If only its name is new, another business in the VLAN may have given it new addresses.
  const keepsAddresses = isTelevision || hasSameVlanSettings(oldBusiness, business);
  if (existingVlan && (keepsAddresses || hasAddressesOf(existingVlan, business))) {
    return { ...existingVlan, desc: business.workName };
  }
  if (isTelevision) return televisionVlanOf(business, current.gateway.sn);

  // A VLAN keeps its DNS server. A switch is none.
  const isOldVlan = ({ vlanId }: SceneVlanDhcpConf) => !isDefaultVlan(vlanId) && vlanId === Number(oldBusiness?.vlan);
  const { gwDns, swDns, gwSviIpAddr, swSviIpAddr } = existingVlan ?? current.vlans.find(isOldVlan) ?? {};
  const isOnSwitch = business.dhcpPosition === 'SW';
  const ownAddress = isOnSwitch ? undefined : business.ipRange.ipaddr;
  const dns = dnsFor(gwDns || swDns, gwSviIpAddr || swSviIpAddr, ownAddress);

  const hasNewServer = oldBusiness && 'workType' in oldBusiness && oldBusiness.dhcpPosition !== business.dhcpPosition;
  if (!hasNewServer) return vlanRowOf(business, dns);
  // Without a serial number, the cloud chooses the switch that gives out the addresses.
  return vlanRowOf({ ...business, dhcpPoolSn: isOnSwitch ? '' : current.gateway.sn }, dns);
};

/**
 * Returns all VLANs of the network after the user's change, except the default one. Leaves out those that nothing uses
 * any more.
 */
export const vlansAfter = (change: SceneChange): SceneVlanDhcpConf[] => {
  const [oldBusinesses, newBusinesses] = [allBusinessesOf(change.before), allBusinessesOf(change.after)];
  const isIn = (businesses: Business[], vlanId: number) => businesses.some(({ vlan }) => Number(vlan) === vlanId);
  const remainingVlans = change.current.vlans.filter(({ vlanId }) => {
    const isUnused = isIn(oldBusinesses, vlanId) && !isIn(newBusinesses, vlanId);
    return !isDefaultVlan(vlanId) && !isUnused;
  });
  const vlans = new Map(remainingVlans.map((vlan) => [vlan.vlanId, vlan]));
  for (const { oldBusiness, newBusiness } of pairsOf(oldBusinesses, newBusinesses)) {
    const vlanId = Number(newBusiness?.vlan);
    if (!newBusiness || isDefaultVlan(vlanId)) continue;
    const isUnchanged = hasSameVlanSettings(oldBusiness, newBusiness) && oldBusiness?.workName === newBusiness.workName;
    if (!isUnchanged) vlans.set(vlanId, vlanAfter(change, oldBusiness, newBusiness, vlans.get(vlanId)));
  }
  return [...vlans.values()];
};
