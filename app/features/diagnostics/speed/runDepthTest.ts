import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { MeasurementEvents } from '#/platform/measurement';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { interfereTest } from '#/services/device/measurement';
import { readJoinedPoint } from '#/services/device/phoneWifi';
import type { SystemInfo } from '#/services/device/systemInfo';
import { answerOf } from './answerOf';
import { defaultThresholds, judge, type Thresholds, thresholdsFrom, type Verdict } from './judge';
import { type LinkRates, leftPoint, measureLine, measureWifi, readUplink } from './measureLinks';
import { isOnWifi, leftWifi, type PhoneTest } from './measurePhone';
import { familyOf, openDevices, topologyOf } from './openDevices';
import { checkStop } from './Stopped';

/** Each link is named after the device at its lower end. */
export type LinkName = 'devToAp' | 'apToNet' | 'vuToNet';

export type DepthTest = {
  topoType?: 'ap' | 'vuap';
  apInfo?: SystemInfo;
  /** Its name, or without one its serial number. */
  apName?: string;
  vuInfo?: SystemInfo;
  /** What is being measured now. */
  current?: LinkName;
  limits: Thresholds;
  verdict?: Verdict;
  /** The names of values that could not be measured. */
  unmeasured: string[];
} & Record<LinkName, LinkRates>;

const getThresholds = cloudCall(
  (): CloudRequest<{ data: object }> => ({
    via: 'nimbo4',
    method: 'GET',
    route: '/ovraapp/speedtest/paramter',
    wait: 8000,
  }),
);

type Interference = MeasurementEvents['interfereTest'];

/** Returns whether other Wi-Fis disturb the phone's, or undefined if that could not be measured. */
const isDisturbedBy = (interference?: Interference) =>
  interference?.isInterfereOk === undefined ? undefined : !interference.isInterfereOk;

const orNaN = (value?: number) => value ?? Number.NaN;

/**
 * Returns what was measured, in the form that `judge` needs, which finds the slow link. Rates that weren't measured are
 * NaN. `download`: how fast the phone downloads from the Internet.
 */
const speedsOf = (
  { devToAp, apToNet, vuToNet }: DepthTest,
  download: number,
  netRss?: number,
  interference?: Interference,
) => ({
  phone: download,
  wifi: orNaN(devToAp.rxrate),
  overWifi: orNaN(devToAp.download),
  cable: orNaN(apToNet.rxrate),
  accessPoint: orNaN(apToNet.download),
  gateway: orNaN(vuToNet.download),
  signal: orNaN(netRss),
  isDisturbed: isDisturbedBy(interference) === true,
  channel: interference?.channel ?? 0,
  bestChannel: interference?.bestChannel ?? 0,
});

/** Returns the names of the values that could not be measured, for the user. */
const namesOfUnmeasured = (
  { devToAp, apToNet, vuToNet }: DepthTest,
  netRss?: number,
  interference?: Interference,
): string[] => {
  const values = {
    linkRate: devToAp.rxrate,
    signal: netRss,
    interference: isDisturbedBy(interference),
    cable: apToNet.rxrate,
    line: vuToNet.download ?? apToNet.download,
  };
  return Object.entries(values)
    .filter(([, value]) => value === undefined)
    .map(([name]) => I18n.t(`speedTest.${name}`));
};

/**
 * Measures the links between the phone and the Internet as far as the devices can, and finds the one that slows the
 * phone down. `tell` gets each new state; the last one has the verdict. Throws with a text for the user. `testResult`:
 * the phone's own speed test. `netRss`: the phone's Wi-Fi signal during that test, in dBm.
 */
export const runDepthTest = async (
  { network, testResult, netRss }: { network?: NetworkRecord; testResult: PhoneTest; netRss?: number },
  signal: AbortSignal,
  tell: (state: DepthTest) => void,
) => {
  const stopFlag = { stop: false };
  signal.addEventListener('abort', () => {
    stopFlag.stop = true;
  });
  const { mainSid, pointSid, vuInfo, apInfo, apName } = await openDevices(network, stopFlag);
  checkStop(signal);
  const thresholds = getThresholds();
  const topoType = topologyOf(vuInfo, apInfo);
  // Only devices of the family "Q7" can measure their own connection to the Internet.
  const apVersion = familyOf(apInfo);
  const vuVersion = familyOf(vuInfo);
  let state: DepthTest = {
    topoType,
    apInfo,
    apName,
    vuInfo,
    limits: defaultThresholds,
    unmeasured: [],
    devToAp: {},
    apToNet: {},
    vuToNet: {},
  };
  const change = (changes: Partial<DepthTest>) => {
    checkStop(signal);
    state = { ...state, ...changes };
    tell(state);
  };
  const addRatesTo = (link: LinkName) => (rates: LinkRates) => change({ [link]: { ...state[link], ...rates } });

  /** Measures the links of the access point: to the phone, and to the Internet. */
  const measureAccessPoint = async () => {
    addRatesTo('devToAp')({ rxrate: (await readJoinedPoint()).linkSpeed });
    const uplink = await readUplink(pointSid, true, 'apToNetNegotiateFail');
    addRatesTo('apToNet')({ rxrate: uplink.rxrate });
    if (apVersion !== 'Q7') return;
    trackEvent(eventRecords.speedDevTestClick);
    await measureWifi(testResult.ssidName, pointSid, signal, addRatesTo('devToAp'));
    change({ current: 'apToNet' });
    trackEvent(eventRecords.speedApTestClick);
    await measureLine({ sid: pointSid, intf: 'wan', isPoint: true }, testResult, signal, addRatesTo('apToNet'));
  };

  /** Measures the gateway's link to the Internet. */
  const measureGateway = async () => {
    change({ current: 'vuToNet' });
    const uplink = await readUplink(mainSid, false, 'vuToNetNegotiateFail');
    addRatesTo('vuToNet')({ rxrate: uplink.rxrate });
    if (vuVersion !== 'Q7') return;
    trackEvent(eventRecords.speedVuTestClick);
    const gateway = { sid: mainSid, intf: uplink.intf, isPoint: false };
    await measureLine(gateway, testResult, signal, addRatesTo('vuToNet'));
  };

  let interference: Interference | undefined;
  try {
    change({ current: 'devToAp' });
    interference = await answerOf('interfereTest', 'speed', interfereTest);
    await measureAccessPoint();
    if (topoType === 'vuap') await measureGateway();
  } catch (error) {
    const failedLink = state.current;
    // Earlier measurements stay.
    if (!signal.aborted) change({ current: undefined });
    // If the phone has left the Wi-Fi, no device is to blame.
    if (!signal.aborted && !(await isOnWifi(testResult.ssidName))) {
      throw failedLink === 'devToAp' ? leftPoint() : leftWifi(testResult.ssidName);
    }
    throw error;
  }

  const limits = thresholdsFrom((await thresholds).data);
  const speeds = speedsOf(state, testResult.download, netRss, interference);
  const verdict = judge({ topoType, apVersion, vuVersion, ...speeds }, limits);
  change({ current: undefined, limits, verdict, unmeasured: namesOfUnmeasured(state, netRss, interference) });
};
