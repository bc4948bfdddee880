import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import type { SsidForm } from './ssidForm';
import { isForGuests, isHomeRouter } from './ssids';

// Guests are blocked from the other networks by VLAN, and so is everything else in their VLAN.

/** Returns the networks in a VLAN. VLAN 1 does not count: it cannot be blocked. */
const networksIn = (vlan: string, allSsids: Ssid[]) =>
  vlan === '1' ? [] : allSsids.filter(({ vlanId }) => `${vlanId}` === vlan);

/** Returns the text that names these networks of a VLAN, or an empty one without any. */
const textNaming = (key: string, vlan: string, names: string[]) =>
  names.length ? I18n.t(key, { vlan, names: listed(names) }) : '';

/** Warns of networks that would share a VLAN with guests, or of guests in VLAN 1. `otherSsids`: wired networks, too. */
export const warnOfSharingWithGuests = (network: NetworkRecord, form: SsidForm, otherSsids: Ssid[]): string => {
  const { ssidName, vlanId, isGuest } = form;
  // A home router separates guests by itself.
  if (isGuest && vlanId === '1') return isHomeRouter(network) ? '' : I18n.t('NetSceneSmart.guestsInOwn');
  const neighbours = networksIn(vlanId, otherSsids);
  const guestNeighbours = neighbours.filter((ssid) => isForGuests(network, ssid));
  if (!isGuest && !guestNeighbours.length) return '';
  const names = neighbours.filter((ssid) => !guestNeighbours.includes(ssid)).map((ssid) => ssid.ssidName);
  if (!isGuest && ssidName) names.push(ssidName);
  return textNaming('NetSceneSmart.guestsJoin', vlanId, names);
};

/** Names the networks that stay in the guests' VLAN when the guests' Wi-Fi leaves it. */
export const nameNetworksLeftByGuests = (network: NetworkRecord, ssid: Ssid, otherSsids: Ssid[]): string => {
  if (!isForGuests(network, ssid)) return '';
  const vlan = `${ssid.vlanId || 1}`;
  const names = networksIn(vlan, otherSsids).map(({ ssidName }) => ssidName);
  return textNaming('EditNetInfo.guestsLeave', vlan, names);
};
