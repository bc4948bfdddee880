import { CompareTwoObj } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

/** Returns the speeds that apply, without the other values of the form. Empty without a limit. */
const activeRatesOf = ({ isLimit, mode, downRate, upRate, downRateG, upRateG }: FlowCfg) => {
  if (!isLimit) return [];
  return mode === 'per_ip' ? [mode, downRateG, upRateG] : [mode, downRate, upRate];
};

/**
 * Returns what to ask the user if his change of a Wi-Fi or wired network would also change or remove the speed limit of
 * others, or undefined if it wouldn't: all in a VLAN share one limit. `before`: the network before his change, or
 * undefined if it is new.
 */
export const limitQuestionFor = (
  business: SceneBusinessItem,
  before: SceneBusinessItem | undefined,
  allBusinesses: SceneBusinessItem[],
): string | undefined => {
  if (!business.isOpen) return undefined;
  const newRates = activeRatesOf(business.flowCfg);
  const staysInVlan = before?.vlan === business.vlan;
  if (staysInVlan && CompareTwoObj(activeRatesOf(before.flowCfg), newRates)) return undefined;
  // A business that joins the VLAN without a limit takes over that of the others.
  if (!staysInVlan && !newRates.length) return undefined;

  const affectedBusinesses = allBusinesses.filter((other) => {
    const isUsed = other.isOpen && other.networkType !== 'NO_USED';
    const isInVlan = isUsed && other.key !== business.key && other.vlan === business.vlan;
    return isInVlan && !CompareTwoObj(activeRatesOf(other.flowCfg), newRates);
  });
  if (!affectedBusinesses.length) return undefined;

  const texts = { vlan: business.vlan, names: listed(affectedBusinesses.map(nameOfBusiness)) };
  if (!newRates.length) return I18n.t('NetSceneSmart.noLimitForAll', texts);
  const hadLimit = affectedBusinesses.some(({ flowCfg }) => flowCfg.isLimit);
  return I18n.t(hadLimit ? 'NetSceneSmart.limitInstead' : 'NetSceneSmart.limitForAll', texts);
};
