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

const toEntry = (detail: RatioDetail): RatioApEntry => {
  const { channel0, channel1 } = detail;
  const low = figureOf(detail.radio0Unavailable, channel0);
  const high = figureOf(detail.radio1Unavailable, channel1);
  const [lowLevel, highLevel] = [levelOf(low), levelOf(high)];
  const unavailableMarks = [detail.radio0Unavailable, detail.radio1Unavailable];
  return {
    ...detail,
    radio0Unavailable: low,
    radio1Unavailable: high,
    unmeasured: [0, 1].filter((index) => !isFigure(unavailableMarks[index])),
    band: `${channel0 ? '2.4G' : 'null'},${channel1 ? '5G' : 'null'}`,
    channel: `${channel0 || 'null'},${channel1 || 'null'}`,
    chutil: `${low ?? 'null'},${high ?? 'null'}`,
    channel2gNum: channel0 ?? '',
    channel5gNum: channel1 ?? '',
    channel2gText: lowLevel.text,
    channel5gText: highLevel.text,
    channel2gFactor: lowLevel.factor,
    channel5gFactor: highLevel.factor,
  };
};

const worst = ({ channel2gFactor, channel5gFactor }: RatioApEntry) => Math.min(channel2gFactor, channel5gFactor);

export const summaryOf = (list: RatioApEntry[]): RatioList => {
  const count = (matches: (entry: RatioApEntry) => boolean) => list.filter(matches).length;
  return {
    list,
    autoChannelCount: count(({ channel2gNum, channel5gNum }) => (channel2gNum + channel5gNum).includes('auto')),
    newVersionCount: count(({ software }) => judgeNewVersion(software, 11)),
    disturbDeviceCount: count((entry) => worst(entry) === 1),
  };
};

/** Returns the analysed access points, the disturbed ones first. */
export const parseRatioDetail = (detail: RatioDetail[]): RatioList =>
  summaryOf(detail.map(toEntry).sort((a, b) => worst(a) - worst(b)));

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

type Pair = { old: RatioApEntry; current: RatioApEntry };
type Comparison = { rate?: number; isOtherLevel: boolean };

/** Compares one band before and after, if both have a figure. */
const compare = ({ old, current }: Pair, at: 0 | 1): Comparison => {
  if ([old, current].some(({ unmeasured }) => unmeasured?.includes(at))) return { isOtherLevel: false };
  const [before, after] = [old, current].map(({ radio0Unavailable, radio1Unavailable }) =>
    at ? radio1Unavailable : radio0Unavailable,
  );
  return {
    rate: before === undefined || after === undefined ? undefined : before - after,
    isOtherLevel: at ? old.channel5gText !== current.channel5gText : old.channel2gText !== current.channel2gText,
  };
};

const countsOf = (bands: Comparison[]) => {
  const rates = bands.flatMap(({ rate }) => (rate === undefined ? [] : [rate]));
  return {
    changed: bands.filter(({ isOtherLevel }) => isOtherLevel).length,
    better: rates.filter((rate) => rate > 0).length,
    worse: rates.filter((rate) => rate < 0).length,
    total: rates.length,
  };
};

/** Compares the access points before and after an optimisation. */
export const buildOptimizeResult = (before: RatioApEntry[], after: RatioApEntry[]): OptimizeResult => {
  const later = new Map(after.map((entry) => [entry.serialNumber, entry]));
  const pairs = before.flatMap((old) => {
    const current = later.get(old.serialNumber);
    return current ? [{ old, current, low: compare({ old, current }, 0), high: compare({ old, current }, 1) }] : [];
  });
  const optimizeList = pairs.map(({ old, current, low, high }): OptimizeListEntry => {
    const isBetter = [low, high].some(({ rate = 0 }) => rate > 0);
    const has2gChange = low.isOtherLevel || isBetter;
    const has5gChange = high.isOtherLevel || isBetter;
    return {
      serialNumber: old.serialNumber,
      hostName: old.hostName,
      deviceType: old.deviceType,
      product: old.product,
      beforeOptimizeChannel2gNum: old.channel2gNum,
      afterOptimizeChannel2gNum: current.channel2gNum,
      beforeOptimizeChannel5gNum: old.channel5gNum,
      afterOptimizeChannel5gNum: current.channel5gNum,
      disturbReduceRate2g: low.rate,
      disturbReduceRate5g: high.rate,
      has2gChange,
      has5gChange,
      hasChange: has2gChange || has5gChange,
    };
  });
  const [low, high] = [countsOf(pairs.map((pair) => pair.low)), countsOf(pairs.map((pair) => pair.high))];
  return {
    optimizeList: optimizeList.sort((a, b) => Number(b.hasChange) - Number(a.hasChange)),
    changeChannel2gNum: low.changed,
    changeChannel5gNum: high.changed,
    channel2gBetterNum: low.better,
    channel2gWorseNum: low.worse,
    channel2gTotalNum: low.total,
    channel5gBetterNum: high.better,
    channel5gWorseNum: high.worse,
    channel5gTotalNum: high.total,
  };
};
