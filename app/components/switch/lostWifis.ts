import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { carriedVlansOf, type VlanForm } from '#/model/switch/portVlans';
import type { SwitchScreenParams } from './switchPage';

const UNTAGGED_VLAN = 1;

/** Returns a warning that names the Wi-Fis whose VLANs the ports no longer let through, or '' without any. */
export const lostWifis = (
  { network }: Pick<SwitchScreenParams, 'network'>,
  before: VlanForm[],
  after: VlanForm,
): string => {
  const vlansBefore = new Set(before.flatMap(carriedVlansOf));
  const vlansAfter = new Set([UNTAGGED_VLAN, after.vlan, ...carriedVlansOf(after)]);
  const isLost = (vlan: number) => vlansBefore.has(vlan) && !vlansAfter.has(vlan);
  const lostSsids = (network.ssidList ?? []).filter(({ vlanId }) => isLost(Number(vlanId)));
  const names = lostSsids.map(({ ssidName }) => ssidName);
  return names.length ? I18n.t('switch.portWifis', { names: listed(names) }) : '';
};
