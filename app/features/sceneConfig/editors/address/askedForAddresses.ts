import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { askedForWan } from '#/model/scene/readWanVlans';

/** Tells whether a business's VLAN has no addresses. The default VLAN always has some. */
const hasNone = ({ vlan, ipRange }: SceneBusinessItem) => vlan !== '1' && !ipRange.ipaddr;

/**
 * Returns what the user is asked before a VLAN is left without addresses, or undefined if it has some, or had none before.
 * `before`: the business as the network has it.
 */
export const askedForAddresses = (item: SceneBusinessItem, before?: SceneBusinessItem): string | undefined => {
  const hadNone = before?.vlan === item.vlan && hasNone(before);
  if (!item.isOpen || hadNone || !hasNone(item)) return undefined;
  return I18n.t('NetSceneSmart.servesNobody', { vlan: item.vlan });
};

/** Also asks if an Internet line uses the VLAN. `wans`: the VLANs of the Internet lines, or undefined if they are unknown. */
export const askedForPlace = (item: SceneBusinessItem, before?: SceneBusinessItem, wans?: unknown[]): string =>
  [askedForAddresses(item, before), item.isOpen && askedForWan(wans, item.vlan, before?.vlan)]
    .filter(Boolean)
    .join('\n');
