import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { isOwnTry } from '#/model/scene/smart/vlanPools';

/** Returns the limit that applies, without the other values of the form. */
const ratesOf = ({ isLimit, mode, downRate, upRate, downRateG, upRateG }: FlowCfg) => {
  if (!isLimit) return [];
  return mode === 'per_ip' ? [mode, downRateG, upRateG] : [mode, downRate, upRate];
};

/**
 * Returns what to ask if a business would change or remove the speed limit of others: all in a VLAN share one limit. `before`:
 * the business as the network has it, or undefined for a new one.
 */
export const askedForLimit = (
  item: SceneBusinessItem,
  before: SceneBusinessItem | undefined,
  allBusinesses: SceneBusinessItem[],
): string | undefined => {
  const isThere = (business: SceneBusinessItem) =>
    business.isOpen && business.key !== item.key && business.vlan === item.vlan;
  const otherBusinesses = allBusinesses.filter((business) => isThere(business) && !isOwnTry(business, item));
  const typedRates = ratesOf(item.flowCfg);
  const isAsBefore = before?.vlan === item.vlan && CompareTwoObj(ratesOf(before.flowCfg), typedRates);
  // A business that joins the VLAN without a limit takes over that of the others.
  const isJoining = before?.vlan !== item.vlan && !typedRates.length;
  const touched = otherBusinesses.filter(({ flowCfg }) => !CompareTwoObj(ratesOf(flowCfg), typedRates));
  if (!item.isOpen || isAsBefore || isJoining || !touched.length) return undefined;
  const hasOne = touched.some(({ flowCfg }) => flowCfg.isLimit);
  const key = !typedRates.length ? 'noLimitForAll' : hasOne ? 'limitInstead' : 'limitForAll';
  return I18n.t(`NetSceneSmart.${key}`, { vlan: item.vlan, names: listed(touched.map(nameOfBusiness)) });
};
