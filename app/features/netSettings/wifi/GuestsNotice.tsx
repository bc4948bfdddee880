import { Notice } from '#/components/screen/Notice';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { joinedByGuests, leftByGuests } from './guestVlans';
import { useLimits } from './SharedLimitNotice';
import type { SsidForm } from './ssidForm';

type Props = { network: NetworkRecord; ssid?: Ssid; others: Ssid[]; form: SsidForm };

/** Names the networks that will share a VLAN with guests once the form is saved, or no longer will. */
export function GuestsNotice({ network, ssid, others, form }: Props) {
  const { data } = useLimits(network);
  const names = [ssid, ...others].map((otherSsid) => otherSsid?.ssidName);
  // A Wi-Fi and a wired network may have one name.
  const wired = (data?.users ?? []).filter(({ isWired, name }) => isWired && !names.includes(name));
  const allSsids = [...others, ...wired.map(({ name, vlan }): Ssid => ({ ssidName: name, vlanId: `${vlan}` }))];
  const text = sentences(ssid && leftByGuests(network, ssid, allSsids), joinedByGuests(network, form, allSsids));
  return text ? <Notice text={text} /> : null;
}
