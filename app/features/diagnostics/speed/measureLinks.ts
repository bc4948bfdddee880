import { poll } from '#/core/helpers/poll';
import { withTimeout } from '#/core/helpers/time';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { type DeviceSpeed, kestroGetSpeedTestResult, kestroStartSpeedTest } from '#/services/device/deviceSpeedTest';
import {
  createTmpFile,
  speedTestAddListener,
  speedTestDeleteRemoteFile,
  speedTestUpload,
  startLocalDownloadTest,
  stopSpeedTest,
} from '#/services/device/measurement';
import { kestroGetPortStatus, type PortState } from '#/services/device/ports';
import { isOnWifi, leftWifi, type PhoneTest } from './measurePhone';
import { checkStop } from './Stopped';

/** In Mbps. Rates that were not measured are absent. */
export type LinkRates = { rxrate?: number; download?: number; upload?: number };

type TellRates = (rates: LinkRates) => void;

const fault = (key: string) => new Error(I18n.t(`depthNetSpeed.${key}`));

/** Returns a port's rate, or undefined without a cable: an access point may be connected by radio. */
const rateOf = ({ status, speed }: PortState) => (status === 'on' && Number.parseInt(speed, 10)) || undefined;

/**
 * Returns the port by which a device is connected to the Internet, and the rate of its link. Throws the text `failure`
 * if it can't be read. `sid`: the session at the device; `second`: the device is the access point.
 */
export const readUplink = async (sid: string | undefined, second: boolean, failure: string) => {
  const ports = await kestroGetPortStatus(sid, second).catch(() => undefined);
  const portOf = (name: string) => ports?.List?.find((port) => port.name === name);
  const [mainPort, secondPort] = [portOf('WAN'), portOf('WAN1')];
  if (!mainPort) throw new Error(I18n.t(`speedTest.${failure}`));
  const isSecondInUse = mainPort.status === 'off' && secondPort?.status === 'on';
  return { rxrate: rateOf(isSecondInUse ? secondPort : mainPort), intf: isSecondInUse ? 'wan1' : 'wan' };
};

const FILE_NAME = 'wifiTest.file';
const FILE_BYTES = 3 << 20;
const TRANSFER_TIMEOUT_MS = 30000;
const DELETE_TIMEOUT_MS = 8000;

/**
 * Downloads the test file from the access point. Returns the average rate, or undefined if the download fails, takes
 * too long or is stopped.
 */
const downloadFile = (signal: AbortSignal) =>
  new Promise<number | undefined>((resolve) => {
    const end = (rate?: number) => {
      clearTimeout(timer);
      listener.remove();
      signal.removeEventListener('abort', stop);
      resolve(rate);
    };
    const stop = () => {
      stopSpeedTest();
      end();
    };
    const timer = setTimeout(stop, TRANSFER_TIMEOUT_MS);
    const listener = speedTestAddListener('downloadLocalProgress', 'speed', (progress) => {
      if (progress.status === 'finished') end(progress.downloadAvg);
      if (progress.status === 'failed') end();
    });
    signal.addEventListener('abort', stop);
    startLocalDownloadTest(`${settings.endpoints.kestro254}/www-wifi-test/${FILE_NAME}`);
  });

/** The phone has left the Wi-Fi while its link to the access point was measured. */
export const leftPoint = () => fault('terminalToApMeasureAbnormal');

/**
 * Measures the Wi-Fi between the phone and its access point: sends a file there and back. `tell` gets each rate.
 * Throws with a text for the user.
 */
export const measureWifi = async (ssid: string, sid: string, signal: AbortSignal, tell: TellRates) => {
  if (!(await isOnWifi(ssid))) throw leftPoint();
  if ((await createTmpFile(FILE_NAME, FILE_BYTES).catch(() => -1)) !== 0) throw fault('terminalToApUploadFileAbnormal');
  checkStop(signal);
  try {
    const uploadRate = await withTimeout(speedTestUpload(FILE_NAME, FILE_BYTES, sid), TRANSFER_TIMEOUT_MS).catch(
      () => 0,
    );
    checkStop(signal);
    if (!(uploadRate > 0)) throw fault('terminalToApUploadAbnormal');
    // From Kbps to Mbps.
    tell({ upload: uploadRate / 1024 });
    checkStop(signal);
    const download = await downloadFile(signal);
    checkStop(signal);
    if (!download) throw fault('terminalToApDownloadAbnormal');
    tell({ download });
  } finally {
    await withTimeout(speedTestDeleteRemoteFile(sid), DELETE_TIMEOUT_MS).catch((error) =>
      console.log('test file not deleted', `${error}`),
    );
  }
};

const POLL_INTERVAL_MS = 5000;
const MAX_POLLS = 45;

const messages = {
  ap: { start: 'apToMeasureApiAbnormal', read: 'apToNetResultAbnormal', fail: 'apToNetMeasureAbnormal' },
  vu: { start: 'vuToMeasureApiAbnormal', read: 'vuToNetResultAbnormal', fail: 'vuToNetMeasureAbnormal' },
};

const rateOrUndefined = (rate: string) => (Number(rate) > 0 ? Number(rate) : undefined);

/**
 * Has a device measure its own connection to the Internet, with the servers that the phone has used. `tell` gets each
 * rate. Throws with a text for the user. `sid`: the session at the device; `intf`: its port to the Internet.
 */
export const measureLine = async (
  device: { sid: string | undefined; intf: string; isPoint: boolean },
  { ssidName, speedTestUrl, speedTestUrl1 }: PhoneTest,
  signal: AbortSignal,
  tell: TellRates,
) => {
  const { sid, intf, isPoint } = device;
  const errors = messages[isPoint ? 'ap' : 'vu'];
  if (!(await isOnWifi(ssidName))) throw leftWifi(ssidName);
  checkStop(signal);
  const hasBegun = await kestroStartSpeedTest(sid, intf, speedTestUrl, speedTestUrl1, isPoint).catch(() => false);
  if (hasBegun !== true) throw fault(errors.start);

  let currentWay: 'download' | 'upload' | undefined;
  const readProgress = async (): Promise<DeviceSpeed> => {
    const answer = await kestroGetSpeedTestResult(sid, isPoint).catch(() => {
      throw fault(errors.read);
    });
    checkStop(signal);
    const { status, download, upload } = answer;
    if (status === 'download' || status === 'upload') currentWay = status;
    if (status === 'download') tell({ download: rateOrUndefined(download) });
    if (status === 'upload' || status === 'finish')
      tell({ download: rateOrUndefined(download), upload: rateOrUndefined(upload) });
    return answer;
  };
  const isOver = ({ status }: DeviceSpeed) => status === 'finish' || status === 'error';
  try {
    const lastAnswer = await poll(readProgress, isOver, { every: POLL_INTERVAL_MS, tries: MAX_POLLS });
    if (lastAnswer?.status !== 'finish') throw fault(errors.fail);
  } catch (error) {
    // An unfinished measurement is no result.
    if (currentWay && !signal.aborted) tell({ [currentWay]: undefined });
    throw error;
  }
};
