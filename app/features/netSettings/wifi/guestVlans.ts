import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import type { SsidForm } from './ssidForm';
import { isForGuests, isHomeRouter } from './ssids';

// Guests are blocked from the other networks by VLAN, and so is everything else in their VLAN.

const inVlan = (vlan: string, allSsids: Ssid[]) =>
  vlan === '1' ? [] : allSsids.filter(({ vlanId }) => `${vlanId}` === vlan);

const say = (key: string, vlan: string, names: string[]) =>
  names.length ? I18n.t(key, { vlan, names: listed(names) }) : '';

/** Warns of networks that would share a VLAN with guests, or of guests in VLAN 1. `otherSsids`: wired networks, too. */
export const joinedByGuests = (network: NetworkRecord, { ssidName, vlanId, isGuest }: SsidForm, otherSsids: Ssid[]) => {
  // A home router separates guests by itself.
  if (isGuest && vlanId === '1') return isHomeRouter(network) ? '' : I18n.t('NetSceneSmart.guestsInOwn');
  const existingSsids = inVlan(vlanId, otherSsids);
  const usual = existingSsids.filter((ssid) => !isForGuests(network, ssid)).map((ssid) => ssid.ssidName);
  const isWithGuests = isGuest || usual.length < existingSsids.length;
  const names = isGuest ? usual : [...usual, ssidName].filter(Boolean);
  return isWithGuests ? say('NetSceneSmart.guestsJoin', vlanId, names) : '';
};

/** Names the networks that stay in the guests' VLAN when these leave it. */
export const leftByGuests = (network: NetworkRecord, ssid: Ssid, otherSsids: Ssid[]) => {
  const vlan = `${ssid.vlanId || 1}`;
  const names = isForGuests(network, ssid) ? inVlan(vlan, otherSsids).map(({ ssidName }) => ssidName) : [];
  return say('EditNetInfo.guestsLeave', vlan, names);
};
