import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';

/** An access point from the cloud's radio analysis, with texts for the screens. Index 0 is 2.4 GHz. */
export type RatioApEntry = {
  serialNumber: string;
  hostName?: string;
  deviceType?: string;
  product?: string;
  software?: string;
  /** A number, or a text with "auto"; absent without such a radio. */
  channel0?: string;
  channel1?: string;
  /** The share of the radio's time that interference takes, in percent. */
  radio0Unavailable?: number;
  radio1Unavailable?: number;
  /** Radios without a figure. They show 0, which is not compared. */
  unmeasured?: number[];
  /** "2.4G,5G", "6,149" and "35,12"; a missing radio is "null". */
  band: string;
  channel: string;
  chutil: string;
  channel2gNum: string;
  channel5gNum: string;
  channel2gText: string;
  channel5gText: string;
  /** 1: seriously disturbed, 2: not, 3: unknown. */
  channel2gFactor: 1 | 2 | 3;
  channel5gFactor: 1 | 2 | 3;
};

export type RatioDetail = Pick<RatioApEntry, 'serialNumber'> & Partial<RatioApEntry>;

export type RatioList = {
  list: RatioApEntry[];
  /** Access points with an automatic channel. */
  autoChannelCount: number;
  /** Access points that can optimise their channels. */
  newVersionCount: number;
  disturbDeviceCount: number;
};

const SERIOUS_PERCENT = 50;

/** A value outside the scale means "unknown". */
const isFigure = (figure: unknown) => typeof figure === 'number' && figure >= 0 && figure <= 100;

/** Returns 0 for a radio without a figure, undefined without a radio. */
const figureOf = (figure?: number, channel?: string): number | undefined => {
  if (isFigure(figure)) return figure;
  return channel || typeof figure === 'number' ? 0 : undefined;
};

const levelOf = (figure?: number): { text: string; factor: 1 | 2 | 3 } => {
  if (figure === undefined) return { text: '', factor: 3 };
  return figure > SERIOUS_PERCENT
    ? { text: I18n.t('ratio.seriousDisturbance'), factor: 1 }
    : { text: I18n.t('ratio.normalDisturbance'), factor: 2 };
};

/**
 * Adds what the screens show to an access point from the cloud's radio analysis, such as how much its radios are
 * disturbed, in percent and in words. Radio 0 is 2.4 GHz (`low`), radio 1 is 5 GHz (`high`).
 */
const toEntry = (detail: RatioDetail): RatioApEntry => {
  const { channel0, channel1, radio0Unavailable, radio1Unavailable } = detail;
  const lowPercent = figureOf(radio0Unavailable, channel0);
  const highPercent = figureOf(radio1Unavailable, channel1);
  const lowLevel = levelOf(lowPercent);
  const highLevel = levelOf(highPercent);
  const unmeasured: number[] = [];
  if (!isFigure(radio0Unavailable)) unmeasured.push(0);
  if (!isFigure(radio1Unavailable)) unmeasured.push(1);
  return {
    ...detail,
    radio0Unavailable: lowPercent,
    radio1Unavailable: highPercent,
    unmeasured,
    band: `${channel0 ? '2.4G' : 'null'},${channel1 ? '5G' : 'null'}`,
    channel: `${channel0 || 'null'},${channel1 || 'null'}`,
    chutil: `${lowPercent ?? 'null'},${highPercent ?? 'null'}`,
    channel2gNum: channel0 ?? '',
    channel5gNum: channel1 ?? '',
    channel2gText: lowLevel.text,
    channel5gText: highLevel.text,
    channel2gFactor: lowLevel.factor,
    channel5gFactor: highLevel.factor,
  };
};

/** Returns the factor of the more disturbed radio. */
const worstFactorOf = ({ channel2gFactor, channel5gFactor }: RatioApEntry) =>
  Math.min(channel2gFactor, channel5gFactor);

export const summaryOf = (list: RatioApEntry[]): RatioList => {
  const count = (matches: (entry: RatioApEntry) => boolean) => list.filter(matches).length;
  return {
    list,
    autoChannelCount: count(({ channel2gNum, channel5gNum }) => (channel2gNum + channel5gNum).includes('auto')),
    newVersionCount: count(({ software }) => judgeNewVersion(software, 11)),
    disturbDeviceCount: count((entry) => worstFactorOf(entry) === 1),
  };
};

/** Returns the analysed access points, the disturbed ones first. */
export const parseRatioDetail = (detail: RatioDetail[]): RatioList =>
  summaryOf(detail.map(toEntry).sort((a, b) => worstFactorOf(a) - worstFactorOf(b)));

/** An access point before and after. Rates are reductions in percentage points: above 0 is better. */
export type OptimizeListEntry = Pick<RatioApEntry, 'serialNumber' | 'hostName' | 'deviceType' | 'product'> & {
  beforeOptimizeChannel2gNum: string;
  afterOptimizeChannel2gNum: string;
  beforeOptimizeChannel5gNum: string;
  afterOptimizeChannel5gNum: string;
  disturbReduceRate2g?: number;
  disturbReduceRate5g?: number;
  has2gChange: boolean;
  has5gChange: boolean;
  hasChange: boolean;
};

export type OptimizeResult = {
  /** Changed access points first. */
  optimizeList: OptimizeListEntry[];
  changeChannel2gNum: number;
  changeChannel5gNum: number;
  channel2gBetterNum: number;
  channel2gWorseNum: number;
  channel2gTotalNum: number;
  channel5gBetterNum: number;
  channel5gWorseNum: number;
  channel5gTotalNum: number;
};

type Comparison = {
  /** By how many percentage points the interference has gone down. Missing if it can't be compared. */
  rate?: number;
  /** The interference is serious now and wasn't before, or the other way round. */
  hasNewLevel: boolean;
};

const reductionOf = (before?: number, after?: number) =>
  before === undefined || after === undefined ? undefined : before - after;

const compareLowBands = (before: RatioApEntry, after: RatioApEntry): Comparison => {
  if (before.unmeasured?.includes(0) || after.unmeasured?.includes(0)) return { hasNewLevel: false };
  return {
    rate: reductionOf(before.radio0Unavailable, after.radio0Unavailable),
    hasNewLevel: before.channel2gText !== after.channel2gText,
  };
};

const compareHighBands = (before: RatioApEntry, after: RatioApEntry): Comparison => {
  if (before.unmeasured?.includes(1) || after.unmeasured?.includes(1)) return { hasNewLevel: false };
  return {
    rate: reductionOf(before.radio1Unavailable, after.radio1Unavailable),
    hasNewLevel: before.channel5gText !== after.channel5gText,
  };
};

const countsOf = (comparisons: Comparison[]) => {
  const rates = comparisons.map(({ rate }) => rate).filter((rate) => rate !== undefined);
  return {
    changed: comparisons.filter(({ hasNewLevel }) => hasNewLevel).length,
    better: rates.filter((rate) => rate > 0).length,
    worse: rates.filter((rate) => rate < 0).length,
    total: rates.length,
  };
};

/**
 * Returns an access point with its channels before and after an optimisation, and with how much less interference each
 * band has. If one band has become better, both count as changed.
 */
const resultEntryOf = (
  before: RatioApEntry,
  after: RatioApEntry,
  lowBand: Comparison,
  highBand: Comparison,
): OptimizeListEntry => {
  const hasBetterBand = (lowBand.rate ?? 0) > 0 || (highBand.rate ?? 0) > 0;
  const has2gChange = lowBand.hasNewLevel || hasBetterBand;
  const has5gChange = highBand.hasNewLevel || hasBetterBand;
  return {
    serialNumber: before.serialNumber,
    hostName: before.hostName,
    deviceType: before.deviceType,
    product: before.product,
    beforeOptimizeChannel2gNum: before.channel2gNum,
    afterOptimizeChannel2gNum: after.channel2gNum,
    beforeOptimizeChannel5gNum: before.channel5gNum,
    afterOptimizeChannel5gNum: after.channel5gNum,
    disturbReduceRate2g: lowBand.rate,
    disturbReduceRate5g: highBand.rate,
    has2gChange,
    has5gChange,
    hasChange: has2gChange || has5gChange,
  };
};

/**
 * Compares the access points' channels and interference before and after an optimisation, and counts the radios that
 * have become better and worse. Access points that are missing afterwards are left out.
 */
export const buildOptimizeResult = (before: RatioApEntry[], after: RatioApEntry[]): OptimizeResult => {
  const optimizeList: OptimizeListEntry[] = [];
  const lowBands: Comparison[] = [];
  const highBands: Comparison[] = [];
  for (const pointBefore of before) {
    const pointAfter = after.findLast(({ serialNumber }) => serialNumber === pointBefore.serialNumber);
    if (!pointAfter) continue;
    const lowBand = compareLowBands(pointBefore, pointAfter);
    const highBand = compareHighBands(pointBefore, pointAfter);
    lowBands.push(lowBand);
    highBands.push(highBand);
    optimizeList.push(resultEntryOf(pointBefore, pointAfter, lowBand, highBand));
  }
  const lowCounts = countsOf(lowBands);
  const highCounts = countsOf(highBands);
  return {
    optimizeList: optimizeList.sort((a, b) => Number(b.hasChange) - Number(a.hasChange)),
    changeChannel2gNum: lowCounts.changed,
    changeChannel5gNum: highCounts.changed,
    channel2gBetterNum: lowCounts.better,
    channel2gWorseNum: lowCounts.worse,
    channel2gTotalNum: lowCounts.total,
    channel5gBetterNum: highCounts.better,
    channel5gWorseNum: highCounts.worse,
    channel5gTotalNum: highCounts.total,
  };
};
