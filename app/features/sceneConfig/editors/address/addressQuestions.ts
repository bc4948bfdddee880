import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { wanQuestionFor } from '#/model/scene/readWanVlans';

/** The default VLAN always has addresses. */
const hasAddresses = ({ vlan, ipRange }: SceneBusinessItem) => vlan === '1' || !!ipRange.ipaddr;

/**
 * Returns what the user is asked before a VLAN is left without addresses, or undefined if it has some, or had none
 * before. `before`: the business as the network has it.
 */
export const addressQuestionFor = (item: SceneBusinessItem, before?: SceneBusinessItem): string | undefined => {
  const hadNone = before?.vlan === item.vlan && !hasAddresses(before);
  if (!item.isOpen || hadNone || hasAddresses(item)) return undefined;
  return I18n.t('NetSceneSmart.servesNobody', { vlan: item.vlan });
};

/**
 * Returns what the user is asked before he saves a business whose VLAN has no addresses, or is used by an Internet
 * line. `wanVlans`: the VLANs of the Internet lines, or undefined if they are unknown.
 */
export const vlanQuestionFor = (item: SceneBusinessItem, before?: SceneBusinessItem, wanVlans?: unknown[]): string =>
  [addressQuestionFor(item, before), item.isOpen && wanQuestionFor(wanVlans, item.vlan, before?.vlan)]
    .filter(Boolean)
    .join('\n');
