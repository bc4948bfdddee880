import { I18n } from '#/core/text/I18n';

// Finds the link that slows the phone down. Rates are Mbps. Missing ones are NaN, so that every comparison with them is
// false.

export type MeasuredSpeeds = {
  /** Access points alone, or a gateway with access points behind it. Absent if the devices are no such pair. */
  topoType?: 'ap' | 'vuap';
  /** "Q7" devices can measure their own connection to the Internet. */
  apVersion: Family;
  vuVersion: Family;
  /** The phone's download from the Internet. */
  phone: number;
  /** The negotiated rate of its Wi-Fi link. */
  wifi: number;
  /** The negotiated rate of the access point's cable. */
  cable: number;
  /** The phone's download from the access point. */
  overWifi: number;
  /** The access point's own download from the Internet. */
  accessPoint: number;
  /** The gateway's own download from the Internet. */
  gateway: number;
  /** dBm. */
  signal: number;
  isDisturbed: boolean;
  channel: number;
  bestChannel: number;
};

export type Family = 'Q7' | 'NOQ7';

export const defaultThresholds = {
  /** Percent of the negotiated Wi-Fi rate that arrives. */
  realStaApSpeed: 65,
  staLinkSpeedError: 10,
  staRssi: -75,
  linkSpeedError: 10,
  apToIntenetLimit: 40,
  staToApLimit: 40,
  vuToIntenetLimit: 100,
};

export type Thresholds = typeof defaultThresholds;

/** Returns the cloud's thresholds. Those that are missing or 0 get their defaults. */
export const thresholdsFrom = (cloudThresholds?: Partial<Record<keyof Thresholds, unknown>> | null): Thresholds => {
  const givenLimits = Object.entries(cloudThresholds ?? {}).filter(
    ([name, value]) => name in defaultThresholds && Number(value),
  );
  return { ...defaultThresholds, ...Object.fromEntries(givenLimits.map(([name, value]) => [name, Number(value)])) };
};

export type WeakLink = 'phoneToAp' | 'apToVu' | 'apToNet';

export type Verdict = {
  /** The summary. */
  text: string;
  weakLink?: WeakLink;
  anomaly?: string;
  suggestion?: string;
  /** What to do if the Internet line itself is slow. */
  lineHint?: string;
  /** The slowest link, if no rule finds a cause. */
  slowest?: string;
  /** What helps against other Wi-Fis if no channel is better. */
  airHint?: string;
};

type JudgedSpeeds = MeasuredSpeeds & {
  limits: Thresholds;
  /** The rate that can be expected over the Wi-Fi. */
  expected: number;
};

/**
 * What slows the phone down: a link between two devices; `otherWifi`, which disturbs the channel between phone and
 * access point; or `internetLine`.
 */
type Diagnosis = [cause: WeakLink | 'otherWifi', anomaly: string, suggestion: string] | [cause: 'internetLine'];
type Rule = [holds: (speeds: JudgedSpeeds) => boolean, diagnosis: Diagnosis];

const isSignalWeak = (speeds: JudgedSpeeds) => speeds.signal < speeds.limits.staRssi;
const isSignalFaint = (speeds: JudgedSpeeds) => speeds.signal <= speeds.limits.staRssi;

const slowLineRule: Rule = [
  ({ phone, gateway, limits }) => phone >= gateway && gateway < limits.linkSpeedError,
  ['internetLine'],
];

const slowWifiRule = (suggestion: string, holds: Rule[0] = () => true): Rule => [
  (speeds) => holds(speeds) && speeds.expected < speeds.limits.staLinkSpeedError,
  ['phoneToAp', 'maxSpeedRateTip', suggestion],
];

/**
 * Returns rules that apply if `holds` is true: they blame another Wi-Fi on the channel, or the distance from the
 * access point.
 */
const interferenceRules = (holds: Rule[0], suggestion: string, isWeak = isSignalWeak): Rule[] => [
  [(speeds) => holds(speeds) && speeds.isDisturbed, ['otherWifi', 'channelInfluenceSpeed', suggestion]],
  [(speeds) => holds(speeds) && isWeak(speeds), ['phoneToAp', 'currentSinalWeak', 'pleaseNearByAp']],
];

const badCable: Diagnosis = ['apToVu', 'apToVuSpeedAbnormal', 'replaceCableSuggestion'];
const FAST_LINE_MBPS = 100;

/**
 * Tells whether the access point gets less than the gateway. With `isLost` that is too little, with `isLess` still
 * enough.
 */
const isBehind = ({ phone, accessPoint, gateway }: JudgedSpeeds) => phone < gateway && accessPoint < gateway;
const isLost = (speeds: JudgedSpeeds) => isBehind(speeds) && speeds.accessPoint < speeds.limits.apToIntenetLimit;
const isLess = (speeds: JudgedSpeeds) => isBehind(speeds) && speeds.accessPoint > speeds.limits.apToIntenetLimit;

/** Returns false only if a measurement shows that the Wi-Fi is fast enough. */
const mayLackAir = ({ overWifi, limits }: JudgedSpeeds) => !(overWifi >= limits.staToApLimit);

/** The rules, by the devices that can measure. The first one that applies decides. */
const rules = {
  /** Only the negotiated rates are known. */
  none: [
    slowWifiRule('measureSuggestion'),
    [
      (speeds) => speeds.phone < speeds.expected && speeds.isDisturbed,
      ['otherWifi', 'disturbChannel', 'changeSuggestion'],
    ],
    [
      (speeds) => speeds.phone < speeds.expected && isSignalFaint(speeds),
      ['phoneToAp', 'userSignalWeak', 'pleaseNearByAp'],
    ],
    ...(['ap', 'vuap'] as const).map(
      (topology): Rule => [
        (speeds) =>
          speeds.topoType === topology &&
          speeds.phone < speeds.expected &&
          speeds.cable < speeds.expected &&
          speeds.cable <= speeds.limits.linkSpeedError,
        topology === 'vuap' ? badCable : ['apToNet', 'apWanSpeedAbnormal', 'replaceCableSuggestion'],
      ],
    ),
  ],
  accessPointBehindGateway: [
    slowWifiRule('pleaseNearByAp'),
    ...interferenceRules((speeds) => speeds.phone < speeds.accessPoint, 'changeSuggestion', isSignalFaint),
  ],
  accessPoint: [
    slowWifiRule('measureSuggestion'),
    ...interferenceRules((speeds) => speeds.phone < speeds.accessPoint, 'changeChannelSuggestion'),
  ],
  gateway: [
    slowLineRule,
    slowWifiRule('pleaseNearByAp', (speeds) => speeds.phone < speeds.gateway),
    ...interferenceRules(
      (speeds) => speeds.phone < speeds.gateway && speeds.phone < speeds.expected,
      'changeChannelSuggestion',
    ),
    [
      (speeds) =>
        speeds.phone < speeds.gateway &&
        speeds.phone < speeds.expected &&
        speeds.cable < speeds.expected &&
        speeds.cable < speeds.limits.linkSpeedError,
      badCable,
    ],
  ],
  both: [
    slowLineRule,
    ...interferenceRules(
      (speeds) => speeds.phone < speeds.gateway && speeds.accessPoint >= speeds.gateway,
      'changeChannelSuggestion',
    ),
    ...interferenceRules((speeds) => isLost(speeds) && speeds.phone < speeds.accessPoint, 'changeChannelSuggestion'),
    [
      (speeds) => isLost(speeds) && speeds.phone >= speeds.accessPoint,
      ['apToVu', 'vuSpeedLimit', 'pleaseConfirmVuConf'],
    ],
    [(speeds) => isLess(speeds) && speeds.gateway <= FAST_LINE_MBPS && speeds.cable < speeds.gateway, badCable],
    ...interferenceRules(
      (speeds) =>
        isLess(speeds) && speeds.gateway <= FAST_LINE_MBPS && speeds.cable >= speeds.gateway && mayLackAir(speeds),
      'changeChannelSuggestion',
    ),
    [(speeds) => isLess(speeds) && speeds.gateway > FAST_LINE_MBPS && speeds.cable < FAST_LINE_MBPS, badCable],
    ...interferenceRules(
      (speeds) =>
        isLess(speeds) && speeds.gateway > FAST_LINE_MBPS && speeds.cable >= speeds.gateway && mayLackAir(speeds),
      'changeChannelSuggestion',
    ),
  ],
} satisfies Record<string, Rule[]>;

/**
 * Returns the rules for the devices. One that can measure but has no result is judged like one that can't, except for
 * an access point behind a gateway that has a result: its rate counts as 0.
 */
const rulesFor = ({ topoType, apVersion, vuVersion, accessPoint, gateway }: MeasuredSpeeds): Rule[] | undefined => {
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

/** Returns the slowest link between the Internet and the phone, or undefined if it is fast enough. */
const slowestLink = ({ topoType, gateway, cable, accessPoint, overWifi, expected, limits }: JudgedSpeeds) => {
  const above = topoType === 'vuap' ? 'gatewayToAp' : 'internetToAp';
  const fromTheTop = [
    { link: 'internetToGateway', rate: gateway, enough: limits.vuToIntenetLimit },
    { link: above, rate: cable, enough: limits.apToIntenetLimit },
    // Without the gateway's measurement, the Internet line may be the cause, too.
    { link: gateway > 0 ? above : 'internetToAp', rate: accessPoint, enough: limits.apToIntenetLimit },
    { link: 'apToPhone', rate: overWifi > 0 ? overWifi : expected, enough: limits.staToApLimit },
  ].filter(({ rate }) => rate > 0);
  let [slowest] = fromTheTop;
  for (const link of fromTheTop) {
    if (slowest && link.rate < slowest.rate * MIN_PASSED_SHARE) slowest = link;
  }
  return slowest && slowest.rate < slowest.enough ? slowest : undefined;
};

type SlowLink = NonNullable<ReturnType<typeof slowestLink>>;

const textOfSlowest = (slowLink?: SlowLink) =>
  slowLink && words('slowestLink', { link: words(slowLink.link), rate: Math.round(slowLink.rate) });

/** Used if no other rule finds a cause: little came over the Wi-Fi itself. */
const littleOverWifiRule: Rule = [
  (speeds) => speeds.overWifi < speeds.limits.staLinkSpeedError && slowestLink(speeds)?.link === 'apToPhone',
  ['phoneToAp', 'littleCame', 'measureSuggestion'],
];

/** Returns what to say if another Wi-Fi disturbs the access point's channel, but no better channel is known. */
const withoutBetterChannel = ({ channel }: MeasuredSpeeds, slowLink?: SlowLink): Verdict => {
  const slowest = textOfSlowest(slowLink);
  if (!channel) return { text: words('linkNormal'), slowest };
  const isWifiToBlame = !slowLink || slowLink.link === 'apToPhone';
  return {
    text: words('bestChannelTip', { channelEn1: channel }),
    slowest,
    airHint: isWifiToBlame ? words('bestChannelHint') : undefined,
  };
};

/**
 * Finds out from the measured rates which link between the Internet and the phone slows the phone down, and returns
 * that as texts for the user, with the reason and what to do. If no link is to blame, the texts say so.
 */
export const judge = (measured: MeasuredSpeeds, limits: Thresholds): Verdict => {
  const { wifi, overWifi, cable, channel, bestChannel, gateway } = measured;
  const accessPoint = measured.accessPoint || 0;
  const speeds = { ...measured, accessPoint, limits, expected: (wifi * limits.realStaApSpeed) / 100 };
  const deviceRules = rulesFor(measured);
  if (!deviceRules) return { text: words('noRules') };
  const hasRate = [wifi, overWifi, cable, accessPoint, gateway].some((rate) => rate > 0);
  if (!hasRate) return { text: words('noLinkMeasured') };

  const [, diagnosis] = [...deviceRules, littleOverWifiRule].find(([holds]) => holds(speeds)) ?? [];
  const slowLink = slowestLink(speeds);
  if (!diagnosis) return { text: words('linkNormal'), slowest: textOfSlowest(slowLink) };

  const [cause, anomaly, suggestion] = diagnosis;
  if (cause === 'internetLine') {
    return { text: words('linkNormal'), lineHint: words('vuBandwidthSuggestion', { S4En: gateway }) };
  }
  const hasBetterChannel = !!bestChannel && channel !== bestChannel;
  if (cause === 'otherWifi' && !hasBetterChannel) return withoutBetterChannel(measured, slowLink);

  const weakLink = cause === 'otherWifi' ? 'phoneToAp' : cause;
  return {
    text: words(summaries[weakLink]),
    weakLink,
    anomaly: words(anomaly, { speedRateEn: Math.floor(wifi), rate: Math.round(overWifi * 100) / 100 }),
    suggestion: words(suggestion, { channelEn: channel, bestChannelEn: bestChannel }),
  };
};
