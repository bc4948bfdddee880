import { I18n } from '#/core/text/I18n';
import { isPureNumbers } from '#/model/validators';
import type { BalanceGroup } from '#/services/cloud/loadBalance';

/** Typed figures stay text, with leading zeros. Stored ones stay as they were read. */
type Figures = Pick<BalanceGroup, 'mode' | 'startThr' | 'abs' | 'accessDenial'>;
export type FigureName = 'startThr' | 'abs' | 'accessDenial';

export const FLOW = 'flow';
export const BY_CLIENTS = 'sta_num';

/** Returns the initial figures for a way of balancing. */
export const figuresFor = (mode: string): Figures => {
  const threshold = mode === FLOW ? '5' : '3';
  return { mode, startThr: threshold, abs: threshold, accessDenial: '10' };
};

type Rule = { field: FigureName; least: number; most: number; error: string };

const denial: Rule = { field: 'accessDenial', least: 2, most: 1000, error: 'accessDenialErr' };
const flowRules: Rule[] = [
  { field: 'startThr', least: 1, most: 500, error: 'flowRange' },
  { field: 'abs', least: 1, most: 1000, error: 'flowAbsRange' },
  denial,
];
const clientRules: Rule[] = [
  { field: 'startThr', least: 1, most: 10, error: 'staRange' },
  { field: 'abs', least: 1, most: 20, error: 'staAbsRange' },
  denial,
];

/** Returns an error text for each figure that is out of range. */
export const figureFaultsOf = (figures: Figures): Partial<Record<FigureName, string>> => {
  const faults: Partial<Record<FigureName, string>> = {};
  for (const { field, least, most, error } of figures.mode === FLOW ? flowRules : clientRules) {
    const text = `${figures[field]}`;
    const isInRange = isPureNumbers(text) && Number(text) >= least && Number(text) <= most;
    if (!isInRange) faults[field] = I18n.t(`StaLoadBalance.${error}`);
  }
  return faults;
};

/** How many access points a group may have. */
export const membersRange = { least: 2, most: 16 };
