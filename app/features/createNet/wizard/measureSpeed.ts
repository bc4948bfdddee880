import { I18n } from '#/core/text/I18n';
import type { DownloadProgress, UploadProgress } from '#/platform/measurement';
import {
  initSpeedTest,
  speedTestAddListener,
  startDownloadTest,
  startUploadTest,
  stopSpeedTest,
} from '#/services/device/measurement';
import { checkWifiConnect } from '#/services/device/phoneWifi';

export type Speeds = {
  isRunning: boolean;
  /** Mbps. */
  down?: number;
  up?: number;
  /** The first rates, for a curve. */
  downs: number[];
  ups: number[];
  /** What the user is told of a failed test. */
  fault?: string;
  /** Why it failed, for reports. */
  reason?: string;
};

export const unmeasured: Speeds = { isRunning: false, downs: [0], ups: [0] };

const TEST_SECONDS = 5;
const CHECK_INTERVAL_MS = 800;
const MAX_SAMPLES = 10;
const SILENCE_TIMEOUT_MS = 30000;

const failureTexts = {
  down: ['createNet.downloadTestTry', 'createNet.getTestServFail'],
  up: ['createNet.uplinkTestTry', 'createNet.uplinkTestFailed'],
} as const;

type Direction = keyof typeof failureTexts;

/**
 * Measures the Internet speed: down, then up. Ends if the phone leaves the Wi-Fi `ssid`, if that is given. `onEnd` gets
 * the result, also of a failed test. Returns a function that stops the test: `onEnd` is then called if the page was
 * closed, but not if the test starts again.
 */
export const measureSpeed = (
  ssid: string | undefined,
  onChange: (speeds: Speeds) => void,
  onEnd: (speeds: Speeds) => void,
): ((why: 'closed' | 'again') => void) => {
  let speeds: Speeds = { ...unmeasured, isRunning: true };
  let direction: Direction = 'down';
  let lastEventAt = performance.now();
  /** The start time, which distinguishes this test from an earlier one that still reports. */
  let testStartedAt: number | undefined;
  let hasEnded = false;

  const update = (changes: Partial<Speeds>) => {
    lastEventAt = performance.now();
    speeds = { ...speeds, ...changes };
    onChange(speeds);
  };
  const stopListening = () => {
    hasEnded = true;
    clearInterval(watch);
    for (const listener of listeners) listener.remove();
  };
  const end = (changes: Partial<Speeds> = {}) => {
    stopListening();
    update({ isRunning: false, ...changes });
    onEnd(speeds);
  };
  const fail = (errorCode?: string) => {
    const [fault, reason] = failureTexts[direction];
    const isLate = errorCode === 'CONNECT_TIMEOUT';
    end({ fault: I18n.t(fault), reason: I18n.t(isLate ? 'createNet.connTestServTimeout' : reason) });
  };
  const addRate = (rate: number) => {
    if (!(rate > 0)) return;
    const rates = direction === 'down' ? speeds.downs : speeds.ups;
    const newRates = rates.length < MAX_SAMPLES ? [...rates, rate] : rates;
    update(direction === 'down' ? { down: rate, downs: newRates } : { up: rate, ups: newRates });
  };

  /**
   * Takes a report of the download test, and begins the upload once the download has ended. Ignores reports of an
   * earlier test.
   */
  const onDownload = (progress: DownloadProgress) => {
    if (direction !== 'down') return;
    if (progress.status === 'server') {
      testStartedAt = progress.startTime;
      lastEventAt = performance.now();
      return;
    }
    const isThisTest = progress.startTime === testStartedAt;
    if (progress.status === 'failed') {
      // A test that finds no server fails before it has told its start time.
      if (isThisTest || progress.errorCode === 'FETCH_SERVER_FAIL') fail(progress.errorCode);
    } else if (isThisTest && progress.status === 'testing') {
      addRate(progress.downloadTemp);
    } else if (isThisTest && progress.status === 'finished') {
      if (!(progress.downloadAvg > 0)) return fail();
      update({ down: progress.downloadAvg });
      direction = 'up';
      startUploadTest(TEST_SECONDS);
    }
  };
  const onUpload = (progress: UploadProgress) => {
    if (direction !== 'up') return;
    if (progress.status === 'failed') fail(progress.errorCode);
    else if (progress.status === 'testing') addRate(progress.uploadTemp);
    else if (progress.status === 'finished' && progress.uploadAvg > 0) end({ up: progress.uploadAvg });
    else if (progress.status === 'finished') fail();
  };
  const listeners = [
    speedTestAddListener('downloadProgress', 'speed', onDownload),
    speedTestAddListener('uploadProgress', 'speed', onUpload),
  ];

  /** Ends the test if the phone has left the Wi-Fi, or if nothing has been heard of the test for too long. */
  const watch = setInterval(async () => {
    const isOff = !!ssid && !(await checkWifiConnect([{ ssidName: ssid }], ssid)).success;
    if (hasEnded) return;
    if (!isOff && performance.now() - lastEventAt < SILENCE_TIMEOUT_MS) return;
    stopSpeedTest();
    if (isOff) end({ fault: I18n.t('createNet.curWifiNoSSID', { ssid }), reason: I18n.t('createNet.speedtestWifi') });
    else fail('CONNECT_TIMEOUT');
  }, CHECK_INTERVAL_MS);

  update({});
  initSpeedTest();
  startDownloadTest(TEST_SECONDS);
  return (why) => {
    if (hasEnded) return;
    stopSpeedTest();
    stopListening();
    const reason = I18n.t('createNet.speedtestDestory');
    if (why === 'closed') onEnd({ ...speeds, isRunning: false, fault: reason, reason });
  };
};
