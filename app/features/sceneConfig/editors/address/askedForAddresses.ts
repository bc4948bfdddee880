import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { askedForWan } from '#/model/scene/readWanVlans';

/** The default VLAN has the network's own addresses. */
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

/** The same with what is asked for the VLAN itself. `wans`: those of the Internet lines, where the cloud has told. */
export const askedForPlace = (item: SceneBusinessItem, before?: SceneBusinessItem, wans?: unknown[]): string =>
  [askedForAddresses(item, before), item.isOpen && askedForWan(wans, item.vlan, before?.vlan)]
    .filter(Boolean)
    .join('\n');
