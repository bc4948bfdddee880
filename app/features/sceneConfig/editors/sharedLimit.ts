import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { isOwnTry } from '#/model/scene/smart/vlanPools';

/** What holds, whatever else the form keeps. */
const ratesOf = ({ isLimit, mode, downRate, upRate, downRateG, upRateG }: FlowCfg) => {
  if (!isLimit) return [];
  return mode === 'per_ip' ? [mode, downRateG, upRateG] : [mode, downRate, upRate];
};

/**
 * A VLAN has one speed limit, for all in it. What is asked when a business would give the others there another one, or take theirs away.
 * `before`: the business as the network has it; a new one was nothing.
 */
export const askedForLimit = (
  item: SceneBusinessItem,
  before: SceneBusinessItem | undefined,
  all: SceneBusinessItem[],
): string | undefined => {
  const isThere = (one: SceneBusinessItem) => one.isOpen && one.key !== item.key && one.vlan === item.vlan;
  const others = all.filter((one) => isThere(one) && !isOwnTry(one, item));
  const own = ratesOf(item.flowCfg);
  const isAsBefore = before?.vlan === item.vlan && CompareTwoObj(ratesOf(before.flowCfg), own);
  // Whoever comes without a limit has that of the others.
  const isJoining = before?.vlan !== item.vlan && !own.length;
  const touched = others.filter(({ flowCfg }) => !CompareTwoObj(ratesOf(flowCfg), own));
  if (!item.isOpen || isAsBefore || isJoining || !touched.length) return undefined;
  const hasOne = touched.some(({ flowCfg }) => flowCfg.isLimit);
  const key = !own.length ? 'noLimitForAll' : hasOne ? 'limitInstead' : 'limitForAll';
  return I18n.t(`NetSceneSmart.${key}`, { vlan: item.vlan, names: listed(touched.map(nameOfBusiness)) });
};
