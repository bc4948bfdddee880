/*
 * Pins down which text, link and hint judge picks for given speeds, and how thresholdsFrom fills
 * gaps. Each case spreads one good base set and changes only the values that matter, so a new
 * value in the base can shift many cases. Expected texts are looked up by the same keys as in
 * judge, so the tests check the choice of text and not its wording.
 */
import { I18n } from '#/core/text/I18n';
import { defaultThresholds, judge, type MeasuredSpeeds, thresholdsFrom } from './judge';

/**
 * Fails each comparison, so a rule that needs this rate can't hold. judge turns only a missing
 * accessPoint into 0.
 */
const unknown = Number.NaN;
const words = (key: string, params?: object) => I18n.t(`depthNetSpeed.${key}`, params);

/** A phone that gets 100 Mbps over good links. The devices can't measure. */
const well: MeasuredSpeeds = {
  topoType: 'vuap',
  apVersion: 'NOQ7',
  vuVersion: 'NOQ7',
  phone: 100,
  wifi: 866,
  overWifi: unknown,
  cable: 1000,
  accessPoint: unknown,
  gateway: unknown,
  signal: -50,
  isDisturbed: false,
  channel: 36,
  bestChannel: 149,
};
/**
 * Q7 alone is not enough: rulesFor also wants a rate above 0 here, else it falls back to the rules
 * for devices that can't measure.
 */
const point = { ...well, apVersion: 'Q7', accessPoint: 300 } as const;
const gateway = { ...well, vuVersion: 'Q7', gateway: 300 } as const;
/**
 * Equal rates of 300 mean that the access point is not behind the gateway, so rows that test a
 * lossy cable must lower accessPoint.
 */
const both = { ...point, vuVersion: 'Q7', gateway: 300 } as const;
const alone = { ...point, topoType: 'ap' } as const;

// Rows without a link expect no blame. The base Wi-Fi rate of 866 gives an expected 562.9, so a
// phone at 100 falls short and one disturbance is enough; with 100 the expected rate is 65, which
// the phone reaches. Rows at a limit guard the difference between "below" and "at or below", which
// varies between the rule sets.
test.each<[string, MeasuredSpeeds, link?: string, anomaly?: string]>([
  ['nothing wrong', well],
  ['a phone far away', { ...well, wifi: 15 }, 'phoneToAp', 'maxSpeedRateTip'],
  ['a phone that gets all its Wi-Fi carries', { ...well, phone: 65, wifi: 100, isDisturbed: true }],
  ['another Wi-Fi on the channel', { ...well, isDisturbed: true }, 'phoneToAp', 'disturbChannel'],
  ['on the best channel already', { ...well, isDisturbed: true, bestChannel: 36 }],
  ['a weak signal, at the limit', { ...well, signal: -75 }, 'phoneToAp', 'userSignalWeak'],
  ['a slow cable behind a gateway', { ...well, cable: 10 }, 'apToVu', 'apToVuSpeedAbnormal'],
  ['the same without a gateway', { ...well, topoType: 'ap', cable: 10 }, 'apToNet', 'apWanSpeedAbnormal'],
  ['a Wi-Fi rate that nobody knows', { ...well, wifi: unknown, cable: 10, isDisturbed: true, signal: -90 }],

  ['an access point that measures: weak at the limit', { ...point, signal: -75 }, 'phoneToAp', 'currentSinalWeak'],
  ['the same without a gateway: not yet weak', { ...alone, signal: -75 }],
  ['its own channel', { ...alone, isDisturbed: true }, 'phoneToAp', 'channelInfluenceSpeed'],
  ['an access point without a result', { ...alone, accessPoint: unknown, cable: 10 }, 'apToNet', 'apWanSpeedAbnormal'],

  ['a gateway that measures: a cable at the limit', { ...gateway, cable: 10 }],
  ['and below it', { ...gateway, cable: 9 }, 'apToVu', 'apToVuSpeedAbnormal'],

  ['both: little reaches the access point', { ...both, phone: 9, accessPoint: 8 }, 'apToVu', 'vuSpeedLimit'],
  ['both: the air takes the rest', { ...both, phone: 5, accessPoint: 8, signal: -80 }, 'phoneToAp', 'currentSinalWeak'],
  ['both: a cable below 100', { ...both, phone: 50, accessPoint: 90, cable: 99 }, 'apToVu', 'apToVuSpeedAbnormal'],
  ['both: exactly at the threshold', { ...both, phone: 30, accessPoint: 40, cable: 10 }],
  ['both, but the access point has no result', { ...both, accessPoint: unknown }, 'apToVu', 'vuSpeedLimit'],
  ['both: a good rate, but little comes over the Wi-Fi', { ...both, overWifi: 0.56 }, 'phoneToAp', 'littleCame'],
  ['both: little comes from the Internet already', { ...both, phone: 30, accessPoint: 8, gateway: 30, overWifi: 8 }],
])('%s', (...[, measured, weakLink, anomaly]) => {
  const verdict = judge(measured, defaultThresholds);
  expect(verdict.weakLink).toBe(weakLink);
  // The numbers belong to the rows with wifi 15 and overWifi 0.56. A new row whose text shows
  // another rate needs its own.
  expect(verdict.anomaly).toBe(anomaly && words(anomaly, { speedRateEn: 15, rate: 0.56 }));
});

test('the verdict also names causes that are no weak link', () => {
  const slow = judge({ ...gateway, phone: 9, gateway: 8 }, defaultThresholds);
  expect(slow).toEqual({ text: words('linkNormal'), lineHint: words('vuBandwidthSuggestion', { S4En: 8 }) });
  const best = judge({ ...well, isDisturbed: true, bestChannel: 36 }, defaultThresholds);
  // toEqual ignores the undefined slowest that judge returns here.
  expect(best).toEqual({ text: words('bestChannelTip', { channelEn1: 36 }), airHint: words('bestChannelHint') });
  // The cable's 30 is below the 40 that counts as enough, so the Wi-Fi hint is dropped.
  const behindCable = judge({ ...well, isDisturbed: true, bestChannel: 36, cable: 30 }, defaultThresholds);
  expect(behindCable).toEqual({
    text: best.text,
    slowest: words('slowestLink', { link: words('gatewayToAp'), rate: 30 }),
  });
  expect(judge({ ...well, topoType: undefined }, defaultThresholds).text).toBe(words('noRules'));
  // The phone's own download doesn't count as a measured link.
  const nothing = { ...well, phone: 0.4, wifi: unknown, cable: unknown };
  expect(judge(nothing, defaultThresholds)).toEqual({ text: words('noLinkMeasured') });
});

// A later link is blamed only below 75 percent of the slowest so far: after a line of 30, an
// access point at 28 is not under 22.5.
test.each<[string, MeasuredSpeeds, link?: string, rate?: number]>([
  ['nothing slow', both],
  [
    'a slow cable before an access point that measures',
    { ...point, phone: 8, accessPoint: 8, cable: 10 },
    'gatewayToAp',
    10,
  ],
  ['little arrives, and only the access point knows', { ...point, phone: 9, accessPoint: 9 }, 'internetToAp', 9],
  [
    'a slow line is not the fault of what follows it',
    { ...both, phone: 30, gateway: 30, accessPoint: 28 },
    'internetToGateway',
    30,
  ],
  ['a slow Wi-Fi', { ...well, phone: 20, wifi: 40 }, 'apToPhone', 26],
])('a slow link without a known cause is named: %s', (...[, measured, link, rate]) => {
  expect(judge(measured, defaultThresholds)).toEqual({
    text: words('linkNormal'),
    slowest: link && words('slowestLink', { link: words(link), rate }),
  });
});

test('thresholds that the cloud leaves out have their usual values', () => {
  expect(thresholdsFrom(null)).toEqual(defaultThresholds);
  // A 0 counts as missing, and numeric strings become numbers.
  expect(thresholdsFrom({ realStaApSpeed: 0, staRssi: '-70' })).toEqual({ ...defaultThresholds, staRssi: -70 });
});
