import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import type { CheckProgress, RepairProgress, RiskGroup, RiskItem } from './riskCheck';

/** The risks of all groups in their order; what has been repaired is none any more. */
export const risksIn = (list: RiskGroup[] = []): RiskItem[] =>
  list.flatMap(({ itemList }) => itemList ?? []).filter(({ fixState }) => fixState !== 'FINISH');

/** How many things a check that is over has not looked at. */
export const countUnchecked = (groups: CheckProgress['checkItemGroupList'] = []) =>
  groups.flatMap(({ itemList }) => itemList ?? []).filter(({ state }) => state !== 'OK' && state !== 'RISK').length;

export const isRepairable = ({ supportFixList }: RiskItem) => !!supportFixList?.length;

/** How far the repair of each risk is. Only what the cloud can repair has such a state. */
export const updateFixStateInRisicoList = (list: RiskItem[] = [], risicoList: RiskItem[]): RiskItem[] => {
  const states = new Map(list.map(({ name, fixState }) => [name, fixState]));
  return risicoList.map((item) =>
    isRepairable(item) ? { ...item, fixState: states.get(item.name) ?? item.fixState } : item,
  );
};

/** The cloud accepts a repair and starts it later. */
const MAX_REPAIR_DELAY_MS = 30000;

/**
 * Without its count an answer doesn't say that the repair is over. A repair of which nothing is told soon after it was
 * accepted (`since`) has not begun yet.
 */
export const repairState = (
  { fixCount, failedCount = 0, ...more }: CloudResult<RepairProgress>,
  since = Number.NEGATIVE_INFINITY,
) => {
  const isUntold = !failedCount && !more.list?.some(({ fixState }) => fixState === 'FINISH');
  return {
    ...more,
    success: more.success && fixCount !== undefined,
    failedCount,
    isRunning: !!fixCount || (isUntold && Date.now() - since < MAX_REPAIR_DELAY_MS),
  };
};

export const getRisicoDesc = ({ resultDesc, riskDeviceCount = 0 }: RiskItem) =>
  resultDesc || I18n.t('smartCheck.riskDeviceCount', { riskDeviceCount });

const settled = ['OK', 'TO_BE_CONFIRMED'];

export const getRisicoSuggestion = (item: RiskItem): string[] => {
  const { unSupportFixList, suggestion } = item;
  if (isRepairable(item)) return [I18n.t('smartCheck.repairTip')];
  if (!unSupportFixList?.length) return suggestion ? [suggestion] : [];
  return unSupportFixList
    .filter(({ resultState, suggestion: advice }) => advice && !settled.includes(resultState))
    .map(({ sn, suggestion: advice }) => `[${sn}]${advice}`);
};
