import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { findLimitSharers, readLimits } from '#/model/scene/smart/limits';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

/** Also reads which networks use each VLAN. */
export const useLimits = (network: NetworkRecord) => useRead(['limits', network.lnid], () => readLimits(network));

/** A VLAN has one speed limit: says whose that will be if the Wi-Fi joins others in `vlan`. */
export function SharedLimitNotice({ network, ssid, vlan }: { network: NetworkRecord; ssid?: Ssid; vlan: string }) {
  const { data } = useLimits(network);
  const limitedSsid = ssid && {
    name: ssid.ssidName,
    vlan: `${ssid.vlanId || 1}`,
    wlanId: Number(ssid.wlanId) || undefined,
  };
  const shared = data && findLimitSharers(data, limitedSsid, vlan);
  if (!shared) return null;
  const key = shared.isTheirs ? 'joinsLimit' : 'bringsLimit';
  return <Notice text={I18n.t(`NetSceneSmart.${key}`, { vlan, names: listed(shared.names) })} />;
}
