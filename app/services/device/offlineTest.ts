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

/** Tells the network's main device to find out why devices are offline. Never throws. */
export const offDevTestLocal = async (
  network: DeviceNetwork,
  limit?: number,
  stopFlag: StopFlag = { stop: false },
): Promise<OfflineTest> => {
  if (stopFlag.stop) return stopped;
  const begin = Date.now();
  let response: Diagnosis | undefined;

  const steps = [
    { method: 'devSta.set', data: { opt: 'start', outTime: '20' }, pause: 2000, time: limit || 15000 },
    { method: 'devSta.get', data: undefined, pause: 3000, time: limit || 35000 },
  ] as const;
  for (const { method, data, pause, time } of steps) {
    response = undefined;
    while (!response) {
      const step = await startOffDevTestLocal(network, method, data).then(
        (answer) => ({ answer }),
        () => 'refused' as const,
      );
      if (stopFlag.stop) return stopped;
      if (step === 'refused') return failed('utils.communityWithDevIssue');
      await commonDelay(pause);
      if (stopFlag.stop) return stopped;
      if (Date.now() - begin > time) return failed('utils.devTimeoutTry');
      if (method === 'devSta.set' || typeof step.answer === 'object') response = step.answer;
    }
  }
  // A device that found nothing may leave out the list. A device that is still searching sends a code.
  if (!response || Number(response.code)) return failed('utils.foundDevFailTry');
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
