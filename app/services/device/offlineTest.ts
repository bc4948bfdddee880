import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { isRefusal } from './DeviceError';
import { deviceCommand } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';

type DiagnosisMethod = 'devSta.set' | 'devSta.get';
/** `outTime`: for how many seconds the device searches. */
type DiagnosisOrder = { opt: 'start'; outTime: string };

const diagnose = deviceCommand((network: DeviceNetwork, method: DiagnosisMethod, data?: DiagnosisOrder) => ({
  sid: network.kestroUserToken,
  method,
  module: 'wifi_diag',
  data,
  // The code may say that a diagnosis is running already.
  tellsState: true,
  form: 'guarded',
  expired: 'utils.pleaseLoginAgain',
}));

/** Starts or reads the main device's Wi-Fi diagnosis. Returns undefined if no valid answer came. */
export const startOffDevTestLocal = async (network: DeviceNetwork, method: DiagnosisMethod, data?: DiagnosisOrder) => {
  try {
    return await diagnose(network, method, data);
  } catch (error) {
    if (isRefusal(error)) throw error;
    return undefined;
  }
};

type Diagnosis = { code?: number | string; diag_info: unknown[] };

/** Both are null if the test was stopped. If nothing was found, there may be a `response` without devices, too. */
type OfflineTest = {
  response: Diagnosis | null;
  errorMsg: { code: 0 | -1; msg: string; success: boolean } | null;
};

const stopped: OfflineTest = { response: null, errorMsg: null };

const failed = (key: string): OfflineTest => ({
  response: null,
  errorMsg: { code: -1, msg: I18n.t(key), success: false },
});

type TestStep = { method: DiagnosisMethod; data?: DiagnosisOrder; pauseMs: number; timeoutMs: number };

/**
 * Repeats a command of the search for offline devices until the main device answers it. Returns the answer, or how the
 * search has ended without one.
 */
const runStep = async (
  network: DeviceNetwork,
  { method, data, pauseMs, timeoutMs }: TestStep,
  startedAt: number,
  stopFlag: StopFlag,
): Promise<{ answer: Diagnosis } | { end: OfflineTest }> => {
  for (;;) {
    let answer: Diagnosis | undefined;
    try {
      answer = await startOffDevTestLocal(network, method, data);
    } catch {
      return { end: stopFlag.stop ? stopped : failed('utils.communityWithDevIssue') };
    }
    if (!stopFlag.stop) await commonDelay(pauseMs);
    if (stopFlag.stop) return { end: stopped };
    if (Date.now() - startedAt > timeoutMs) return { end: failed('utils.devTimeoutTry') };
    // While the device is searching, its answer to "get" may be a text.
    if (answer && (method === 'devSta.set' || typeof answer === 'object')) return { answer };
  }
};

/**
 * Makes the network's main device search on site for devices that are offline and why, and returns what it finds. Never
 * throws: `errorMsg` tells. `limit`: how long it may take, in milliseconds.
 */
export const offDevTestLocal = async (
  network: DeviceNetwork,
  limit?: number,
  stopFlag: StopFlag = { stop: false },
): Promise<OfflineTest> => {
  if (stopFlag.stop) return stopped;
  const startedAt = Date.now();
  const startStep: TestStep = {
    method: 'devSta.set',
    data: { opt: 'start', outTime: '20' },
    pauseMs: 2000,
    timeoutMs: limit || 15000,
  };
  const started = await runStep(network, startStep, startedAt, stopFlag);
  if ('end' in started) return started.end;
  const readStep: TestStep = { method: 'devSta.get', pauseMs: 3000, timeoutMs: limit || 35000 };
  const result = await runStep(network, readStep, startedAt, stopFlag);
  if ('end' in result) return result.end;

  const response = result.answer;
  // A device that found nothing may leave out the list. A device that is still searching sends a code.
  if (Number(response.code)) return failed('utils.foundDevFailTry');
  if (!response.diag_info?.length) {
    return { ...failed('utils.foundDevFailTry'), response: { ...response, diag_info: [] } };
  }
  return { response, errorMsg: { code: 0, msg: '', success: true } };
};

export type NamedDevice = {
  serialNumber?: string;
  serial_num?: string;
  productClass?: string;
  product_class?: string;
};

const faults: Record<string, string> = {
  'low-version': 'netInfo.pleaseUpgrade',
  'master-off': 'netInfo.offlineTip',
};

/** Returns why this main device can't search and what to do, or undefined if the code has no such text. */
export const faultOfMaster = (code: string, device: NamedDevice = {}): string | undefined => {
  const fault = faults[code];
  return (
    fault &&
    I18n.t(fault, {
      deviceCodeEn: device.productClass || device.product_class,
      snEn: device.serialNumber || device.serial_num,
    })
  );
};
