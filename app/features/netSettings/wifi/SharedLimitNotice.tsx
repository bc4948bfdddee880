import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { readLimitedVlans } from '#/model/scene/smart/limits';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

type Props = { network: NetworkRecord; ssid?: Ssid; vlan: string; others: Ssid[] };

/** A VLAN has one speed limit, for all in it: whose that is once a Wi-Fi comes to others. */
export function SharedLimitNotice({ network, ssid, vlan, others }: Props) {
  const { data: limited = [] } = useRead(['limited VLANs', network.lnid], () => readLimitedVlans(network));
  const there = others.filter(({ vlanId }) => `${vlanId || 1}` === vlan).map(({ ssidName }) => ssidName);
  const isLimited = limited.includes(Number(vlan));
  const brings = !!ssid && limited.includes(Number(ssid.vlanId || 1));
  if (!there.length || !(isLimited || brings)) return null;
  const key = isLimited ? 'joinsLimit' : 'limitForAll';
  return <Notice text={I18n.t(`NetSceneSmart.${key}`, { vlan, names: listed(there) })} />;
}
