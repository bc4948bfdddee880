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

const orNaN = (value?: number) => value ?? Number.NaN;

/**
 * Measures the links between the phone and the Internet as far as the devices can, and finds the one that slows the
 * phone down. `tell` gets each new state; the last one has the verdict. Throws with a text for the user.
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
  const [apVersion, vuVersion] = [familyOf(apInfo), familyOf(vuInfo)];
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

  let interference: MeasurementEvents['interfereTest'] | undefined;
  try {
    change({ current: 'devToAp' });
    interference = await answerOf('interfereTest', 'speed', interfereTest);
    addRatesTo('devToAp')({ rxrate: (await readJoinedPoint()).linkSpeed });
    const point = await readUplink(pointSid, true, 'apToNetNegotiateFail');
    addRatesTo('apToNet')({ rxrate: point.rxrate });
    if (apVersion === 'Q7') {
      trackEvent(eventRecords.speedDevTestClick);
      await measureWifi(testResult.ssidName, pointSid, signal, addRatesTo('devToAp'));
      change({ current: 'apToNet' });
      trackEvent(eventRecords.speedApTestClick);
      await measureLine({ sid: pointSid, intf: 'wan', isPoint: true }, testResult, signal, addRatesTo('apToNet'));
    }
    if (topoType === 'vuap') {
      change({ current: 'vuToNet' });
      const gateway = await readUplink(mainSid, false, 'vuToNetNegotiateFail');
      addRatesTo('vuToNet')({ rxrate: gateway.rxrate });
      if (vuVersion === 'Q7') {
        trackEvent(eventRecords.speedVuTestClick);
        await measureLine(
          { sid: mainSid, intf: gateway.intf, isPoint: false },
          testResult,
          signal,
          addRatesTo('vuToNet'),
        );
      }
    }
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
  const isDisturbed = interference?.isInterfereOk === undefined ? undefined : !interference.isInterfereOk;
  const verdict = judge(
    {
      topoType,
      apVersion,
      vuVersion,
      phone: testResult.download,
      wifi: orNaN(state.devToAp.rxrate),
      overWifi: orNaN(state.devToAp.download),
      cable: orNaN(state.apToNet.rxrate),
      accessPoint: orNaN(state.apToNet.download),
      gateway: orNaN(state.vuToNet.download),
      signal: orNaN(netRss),
      isDisturbed: isDisturbed === true,
      channel: interference?.channel ?? 0,
      bestChannel: interference?.bestChannel ?? 0,
    },
    limits,
  );
  const optionalValues = {
    linkRate: state.devToAp.rxrate,
    signal: netRss,
    interference: isDisturbed,
    cable: state.apToNet.rxrate,
    line: state.vuToNet.download ?? state.apToNet.download,
  };
  const unmeasured = Object.entries(optionalValues)
    .filter(([, value]) => value === undefined)
    .map(([name]) => I18n.t(`speedTest.${name}`));
  change({ current: undefined, limits, verdict, unmeasured });
};
