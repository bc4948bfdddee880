import { I18n } from '#/core/text/I18n';

// Which link holds the phone back. Rates are Mbps. What was not measured is NaN: no comparison with it holds.

export type Measured = {
  /** Access points alone, or a gateway with access points behind it; absent when the devices are no known pair. */
  topoType?: 'ap' | 'vuap';
  /** Only newer firmware measures its own way to the Internet. */
  apVersion: Family;
  vuVersion: Family;
  /** The phone's download from the Internet. */
  phone: number;
  /** What its Wi-Fi link was negotiated to. */
  wifi: number;
  /** Likewise the access point's cable. */
  cable: number;
  /** What the phone loads from the access point. */
  overWifi: number;
  /** What the access point and the gateway load from the Internet themselves. */
  accessPoint: number;
  gateway: number;
  /** dBm. */
  signal: number;
  isDisturbed: boolean;
  channel: number;
  bestChannel: number;
};

export type Family = 'Q7' | 'NOQ7';

export const defaults = {
  /** Percent of the negotiated Wi-Fi rate that arrives. */
  realStaApSpeed: 65,
  staLinkSpeedError: 10,
  staRssi: -75,
  linkSpeedError: 10,
  apToIntenetLimit: 40,
  staToApLimit: 40,
  vuToIntenetLimit: 100,
};

export type Thresholds = typeof defaults;

/** What the cloud leaves out, or gives as 0, has its usual value. */
export const thresholdsFrom = (given?: Partial<Record<keyof Thresholds, unknown>> | null): Thresholds => {
  const own = Object.entries(given ?? {}).filter(([name, value]) => name in defaults && Number(value));
  return { ...defaults, ...Object.fromEntries(own.map(([name, value]) => [name, Number(value)])) };
};

export type WeakLink = 'phoneToAp' | 'apToVu' | 'apToNet';

export type Verdict = {
  /** The line that sums it up. */
  text: string;
  weakLink?: WeakLink;
  anomaly?: string;
  suggestion?: string;
  /** The broadband line itself is slow: what to do about it. */
  lineHint?: string;
  /** No rule names a cause, but this link carries little. */
  slowest?: string;
  /** What helps against other Wi-Fis where no channel is better. */
  airHint?: string;
};

type Case = Measured & { limits: Thresholds /** What the Wi-Fi can be expected to carry. */; expected: number };

/** "channel": the link between phone and access point, unless the phone is on the best channel already. "line": no link. */
type Outcome = [link: WeakLink | 'channel', anomaly: string, suggestion: string] | ['line'];
type Rule = [holds: (at: Case) => boolean, outcome: Outcome];

const weakSignal = (at: Case) => at.signal < at.limits.staRssi;
const faintSignal = (at: Case) => at.signal <= at.limits.staRssi;

const slowLine: Rule = [({ phone, gateway, limits }) => phone >= gateway && gateway < limits.linkSpeedError, ['line']];

const slowWifi = (suggestion: string, holds: Rule[0] = () => true): Rule => [
  (at) => holds(at) && at.expected < at.limits.staLinkSpeedError,
  ['phoneToAp', 'maxSpeedRateTip', suggestion],
];

/** Where `holds`, the air is to blame: another Wi-Fi on the channel, or the distance. */
const air = (holds: Rule[0], suggestion: string, isWeak = weakSignal): Rule[] => [
  [(at) => holds(at) && at.isDisturbed, ['channel', 'channelInfluenceSpeed', suggestion]],
  [(at) => holds(at) && isWeak(at), ['phoneToAp', 'currentSinalWeak', 'pleaseNearByAp']],
];

const cable: Outcome = ['apToVu', 'apToVuSpeedAbnormal', 'replaceCableSuggestion'];
const FAST_LINE_MBPS = 100;

/** The access point gets less than the gateway: too little for anybody, or still enough. */
const isBehind = ({ phone, accessPoint, gateway }: Case) => phone < gateway && accessPoint < gateway;
const isLost = (at: Case) => isBehind(at) && at.accessPoint < at.limits.apToIntenetLimit;
const isLess = (at: Case) => isBehind(at) && at.accessPoint > at.limits.apToIntenetLimit;

/** Nothing says that the Wi-Fi itself is fast enough. */
const mayLackAir = ({ overWifi, limits }: Case) => !(overWifi >= limits.staToApLimit);

/** By what the devices can measure; the first rule that holds decides. */
const rules = {
  /** Nothing but the negotiated rates. */
  none: [
    slowWifi('measureSuggestion'),
    [(at) => at.phone < at.expected && at.isDisturbed, ['channel', 'disturbChannel', 'changeSuggestion']],
    [(at) => at.phone < at.expected && faintSignal(at), ['phoneToAp', 'userSignalWeak', 'pleaseNearByAp']],
    ...(['ap', 'vuap'] as const).map(
      (topology): Rule => [
        (at) =>
          at.topoType === topology &&
          at.phone < at.expected &&
          at.cable < at.expected &&
          at.cable <= at.limits.linkSpeedError,
        topology === 'vuap' ? cable : ['apToNet', 'apWanSpeedAbnormal', 'replaceCableSuggestion'],
      ],
    ),
  ],
  accessPointBehindGateway: [
    slowWifi('pleaseNearByAp'),
    ...air((at) => at.phone < at.accessPoint, 'changeSuggestion', faintSignal),
  ],
  accessPoint: [slowWifi('measureSuggestion'), ...air((at) => at.phone < at.accessPoint, 'changeChannelSuggestion')],
  gateway: [
    slowLine,
    slowWifi('pleaseNearByAp', (at) => at.phone < at.gateway),
    ...air((at) => at.phone < at.gateway && at.phone < at.expected, 'changeChannelSuggestion'),
    [
      (at) =>
        at.phone < at.gateway &&
        at.phone < at.expected &&
        at.cable < at.expected &&
        at.cable < at.limits.linkSpeedError,
      cable,
    ],
  ],
  both: [
    slowLine,
    ...air((at) => at.phone < at.gateway && at.accessPoint >= at.gateway, 'changeChannelSuggestion'),
    ...air((at) => isLost(at) && at.phone < at.accessPoint, 'changeChannelSuggestion'),
    [(at) => isLost(at) && at.phone >= at.accessPoint, ['apToVu', 'vuSpeedLimit', 'pleaseConfirmVuConf']],
    [(at) => isLess(at) && at.gateway <= FAST_LINE_MBPS && at.cable < at.gateway, cable],
    ...air(
      (at) => isLess(at) && at.gateway <= FAST_LINE_MBPS && at.cable >= at.gateway && mayLackAir(at),
      'changeChannelSuggestion',
    ),
    [(at) => isLess(at) && at.gateway > FAST_LINE_MBPS && at.cable < FAST_LINE_MBPS, cable],
    ...air(
      (at) => isLess(at) && at.gateway > FAST_LINE_MBPS && at.cable >= at.gateway && mayLackAir(at),
      'changeChannelSuggestion',
    ),
  ],
} satisfies Record<string, Rule[]>;

/**
 * Returns the rules for the devices. One that can measure but has no result is judged like one that can't, except for an access
 * point behind a gateway that has a result: its rate counts as 0.
 */
const rulesFor = ({ topoType, apVersion, vuVersion, accessPoint, gateway }: Measured): Rule[] | undefined => {
  if (!topoType) return undefined;
  const hasPoint = apVersion === 'Q7' && accessPoint > 0;
  if (topoType === 'ap') return hasPoint ? rules.accessPoint : rules.none;
  const hasGateway = vuVersion === 'Q7' && gateway > 0;
  if (hasGateway) return apVersion === 'Q7' ? rules.both : rules.gateway;
  return hasPoint ? rules.accessPointBehindGateway : rules.none;
};

const summaries: Record<WeakLink, string> = {
  phoneToAp: 'terminalToApAnAbnormal',
  apToVu: 'apToVuAnAbnormal',
  apToNet: 'apToNetAnAbnormal',
};

const words = (key: string, params?: object) => I18n.t(`depthNetSpeed.${key}`, params);

/** A link is blamed only if it passes on less than this share. */
const MIN_PASSED_SHARE = 0.75;

/** The one that carries least, when that is too little. */
const slowestLink = ({ topoType, gateway, cable, accessPoint, overWifi, expected, limits }: Case) => {
  const above = topoType === 'vuap' ? 'gatewayToAp' : 'internetToAp';
  const fromTheTop = [
    { link: 'internetToGateway', rate: gateway, enough: limits.vuToIntenetLimit },
    { link: above, rate: cable, enough: limits.apToIntenetLimit },
    // Where the gateway has not measured, the line may be to blame as well.
    { link: gateway > 0 ? above : 'internetToAp', rate: accessPoint, enough: limits.apToIntenetLimit },
    { link: 'apToPhone', rate: overWifi > 0 ? overWifi : expected, enough: limits.staToApLimit },
  ].filter(({ rate }) => rate > 0);
  const slowest = fromTheTop.reduce((least, next) => (next.rate < least.rate * MIN_PASSED_SHARE ? next : least), {
    ...{ link: '', rate: Number.POSITIVE_INFINITY, enough: 0 },
  });
  return slowest.rate < slowest.enough ? slowest : undefined;
};

/** Where no other rule finds a cause, what came over the Wi-Fi counts. */
const littleCame: Rule = [
  (at) => at.overWifi < at.limits.staLinkSpeedError && slowestLink(at)?.link === 'apToPhone',
  ['phoneToAp', 'littleCame', 'measureSuggestion'],
];

export const judge = (measured: Measured, limits: Thresholds): Verdict => {
  const { wifi, overWifi, channel, bestChannel, gateway } = measured;
  const accessPoint = measured.accessPoint || 0;
  const at = { ...measured, accessPoint, limits, expected: (wifi * limits.realStaApSpeed) / 100 };
  const list = rulesFor(measured);
  if (!list) return { text: words('noRules') };
  const rates = [wifi, overWifi, measured.cable, accessPoint, gateway];
  if (!rates.some((rate) => rate > 0)) return { text: words('noLinkMeasured') };
  const outcome = [...list, littleCame].find(([holds]) => holds(at))?.[1];
  const least = slowestLink(at);
  const slowest = least && words('slowestLink', { link: words(least.link), rate: Math.round(least.rate) });
  if (!outcome) return { text: words('linkNormal'), slowest };
  if (outcome[0] === 'line') {
    return { text: words('linkNormal'), lineHint: words('vuBandwidthSuggestion', { S4En: gateway }) };
  }
  const [link, anomaly, suggestion] = outcome;
  if (link === 'channel' && (channel === bestChannel || !bestChannel)) {
    if (!channel) return { text: words('linkNormal'), slowest };
    const isAir = !least || least.link === 'apToPhone';
    return {
      text: words('bestChannelTip', { channelEn1: channel }),
      slowest,
      airHint: isAir ? words('bestChannelHint') : undefined,
    };
  }
  const weakLink = link === 'channel' ? 'phoneToAp' : link;
  return {
    text: words(summaries[weakLink]),
    weakLink,
    anomaly: words(anomaly, { speedRateEn: Math.floor(wifi), rate: Math.round(overWifi * 100) / 100 }),
    suggestion: words(suggestion, { channelEn: channel, bestChannelEn: bestChannel }),
  };
};
