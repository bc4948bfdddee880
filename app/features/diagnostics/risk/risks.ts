import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import type { CheckProgress, RepairProgress, RiskGroup, RiskItem } from './riskCheck';

/** Returns the risks of all groups in their order, without repaired ones. */
export const risksIn = (list: RiskGroup[] = []): RiskItem[] =>
  list.flatMap(({ itemList }) => itemList ?? []).filter(({ fixState }) => fixState !== 'FINISH');

/** Returns how many items a finished check could not check. */
export const countUnchecked = (groups: CheckProgress['checkItemGroupList'] = []) =>
  groups.flatMap(({ itemList }) => itemList ?? []).filter(({ state }) => state !== 'OK' && state !== 'RISK').length;

export const isRepairable = ({ supportFixList }: RiskItem) => !!supportFixList?.length;

/** Adds the present state of its repair to each risk that the cloud can repair. */
export const updateFixStateInRisicoList = (list: RiskItem[] = [], risicoList: RiskItem[]): RiskItem[] => {
  const states = new Map(list.map(({ name, fixState }) => [name, fixState]));
  return risicoList.map((item) =>
    isRepairable(item) ? { ...item, fixState: states.get(item.name) ?? item.fixState } : item,
  );
};

/** The cloud accepts a repair and starts it later. */
const MAX_REPAIR_DELAY_MS = 30000;

/**
 * Converts the cloud's answer about a repair: adds whether it is still running. An answer without `fixCount` tells
 * nothing, and counts as a failure. One without any result soon after the start (`since`) means that the repair has
 * not begun yet.
 */
export const repairState = (
  { fixCount, failedCount = 0, ...more }: CloudResult<RepairProgress>,
  since = Number.NEGATIVE_INFINITY,
) => {
  const hasNoResult = !failedCount && !more.list?.some(({ fixState }) => fixState === 'FINISH');
  return {
    ...more,
    success: more.success && fixCount !== undefined,
    failedCount,
    isRunning: !!fixCount || (hasNoResult && Date.now() - since < MAX_REPAIR_DELAY_MS),
  };
};

export const getRisicoDesc = ({ resultDesc, riskDeviceCount = 0 }: RiskItem) =>
  resultDesc || I18n.t('smartCheck.riskDeviceCount', { riskDeviceCount });

const harmlessStates = ['OK', 'TO_BE_CONFIRMED'];

/** Returns what to do about a risk, line by line: that the cloud repairs it, or the advice for each device. */
export const getRisicoSuggestion = (item: RiskItem): string[] => {
  const { unSupportFixList, suggestion } = item;
  if (isRepairable(item)) return [I18n.t('smartCheck.repairTip')];
  if (!unSupportFixList?.length) return suggestion ? [suggestion] : [];
  return unSupportFixList
    .filter(({ resultState, suggestion: advice }) => advice && !harmlessStates.includes(resultState))
    .map(({ sn, suggestion: advice }) => `[${sn}]${advice}`);
};
