import { Notice } from '#/components/screen/Notice';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { nameNetworksLeftByGuests, warnOfSharingWithGuests } from './guestVlans';
import { useLimits } from './SharedLimitNotice';
import type { SsidForm } from './ssidForm';

type Props = {
  network: NetworkRecord;
  /** The edited Wi-Fi as it is now. Missing for a new one. */
  ssid?: Ssid;
  otherSsids: Ssid[];
  form: SsidForm;
};

/** Names the networks that will share a VLAN with guests once the form is saved, or no longer will. */
export function GuestsNotice({ network, ssid, otherSsids, form }: Props) {
  const { data } = useLimits(network);
  const wifiNames = [ssid, ...otherSsids].map((wifi) => wifi?.ssidName);
  // A Wi-Fi and a wired network may have one name.
  const wiredNetworks = (data?.businesses ?? [])
    .filter(({ isWired, name }) => isWired && !wifiNames.includes(name))
    .map(({ name, vlan }): Ssid => ({ ssidName: name, vlanId: `${vlan}` }));
  const otherNetworks = [...otherSsids, ...wiredNetworks];
  const text = sentences(
    ssid && nameNetworksLeftByGuests(network, ssid, otherNetworks),
    warnOfSharingWithGuests(network, form, otherNetworks),
  );
  return text ? <Notice text={text} /> : null;
}
