import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { hasSessionEnded, isRefusal } from '#/services/device/DeviceError';
import {
  type DeviceCheck,
  getDeviceCheckByCode,
  getDeviceCheckResult,
  startDeviceCheck,
} from '#/services/device/selfCheck';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { kestroPostUrl } from '#/services/device/transport';
import type { Flag } from '#/services/Flag';
import { earlierName, earlierTip } from './earlierTexts';

/** One item of the check. `result`: "ok", "checking", or anything else for a fault. */
export type SelfCheckItem = {
  checkType: string;
  name: string;
  result: string;
  error: string;
  reason: string;
  advice: string;
};

export type Progress = { percent: number; isDone: boolean; items: SelfCheckItem[] };

export type CheckedDevice = { host: string; sid: string; softwareVersion: string };

type Access = { kestroSid?: string; kestropassword?: string };

/**
 * Opens the device at an address with its last session, or signs in if that has ended, and reads its firmware version.
 * Keeps the new session and password in `access`. Returns undefined if the user gives no password.
 */
const openDeviceAt = async (
  host: string,
  access: Access,
  askPassword: () => Promise<string | undefined>,
): Promise<CheckedDevice | undefined> => {
  const { kestroSid, kestropassword } = access;
  const readDevice = async (sid: string) => {
    const { software_version = '' } = await kestroSysinfoUrl(host, sid);
    return { host, sid, softwareVersion: software_version };
  };
  if (kestroSid) {
    try {
      return await readDevice(kestroSid);
    } catch (error) {
      if (!hasSessionEnded(error)) throw error;
    }
  }
  const login = await openWithPassword({ kestroPassword: kestropassword }, deviceAt(host).open, askPassword);
  access.kestroSid = login?.session;
  access.kestropassword = login?.password;
  return login && readDevice(login.session);
};

/**
 * Opens the main device behind the phone's Wi-Fi, at either of its addresses. Returns undefined if the user gives no
 * password. `access` keeps the accepted login, so that the next check neither asks nor sends a refused password again.
 */
export const openMainDevice = (
  access: Access,
  askPassword: () => Promise<string | undefined>,
): Promise<CheckedDevice | undefined> =>
  openDeviceAt(Urls.kestro, access, askPassword).catch((error) => {
    if (isRefusal(error)) throw error;
    return openDeviceAt(Urls.kestro254, access, askPassword);
  });

const DONE = '100.00%';
const progressOf = (process: string, items: SelfCheckItem[]): Progress => ({
  percent: 20 + Math.floor(0.8 * (Number.parseInt(process, 10) || 0)),
  isDone: process === DONE,
  items,
});

/** Returns the progress of the check, with one item for each thing that the device checks. */
export const readItems = ({ process = '', list = [] }: DeviceCheck): Progress => {
  const items = new Map<string, SelfCheckItem>();
  for (const { code, status, list: [finding] = [] } of list) {
    const item = items.get(code) ?? { ...getDeviceCheckByCode(code), checkType: code, result: '' };
    item.result = status === 'success' ? 'ok' : status;
    if (finding) {
      const data = Object.keys(finding.data ?? {}).length ? finding.data : undefined;
      const { error, reason, advice } = getDeviceCheckByCode(finding.code, data);
      Object.assign(item, { error, reason, advice });
    }
    items.set(code, item);
  }
  return progressOf(process, [...items.values()]);
};

type EarlierResult = {
  process?: string;
  check_type_list?: { check_type?: string; name?: string; ret?: string }[];
  check_list?: { cfg_check_type?: string; result_tip?: string; fail_reason?: string; advise?: string }[];
};

/**
 * Returns how far the self-check is and what it has found, from the answer of a device with earlier firmware. Such an
 * answer has the checks in one list and their faults in another.
 */
export const readEarlierItems = ({ process = '', check_type_list = [], check_list = [] }: EarlierResult): Progress => {
  const items = check_type_list.map(({ check_type: checkType = '', name, ret: result = 'checking' }) => ({
    checkType,
    name: earlierName(name),
    result,
    error: '',
    reason: '',
    advice: '',
  }));
  for (const { cfg_check_type = '', result_tip, fail_reason, advise } of check_list) {
    const item = items.find(({ checkType }) => checkType === cfg_check_type);
    const texts = { error: earlierTip(result_tip), reason: earlierTip(fail_reason), advice: earlierTip(advise) };
    if (item) Object.assign(item, texts);
  }
  return progressOf(process, items);
};

const currentCheck = ({ host, sid }: CheckedDevice) => ({
  start: async () => {
    const { code, msg } = await startDeviceCheck(host, sid);
    if (code !== 0) throw new Error(msg);
  },
  read: async () => {
    const { success, msg, data } = await getDeviceCheckResult(host, sid);
    if (!success) throw new Error(msg);
    return data?.process ? readItems(data) : undefined;
  },
});

const SYSTEM_PATH = '/cgi-bin/luci/api/system?auth={sid}';

type EarlierCheck = { isLanPing: Flag; isWanPing: Flag };

const earlierCheck = ({ host, sid }: CheckedDevice) => {
  const callDevice = (method: string, params: EarlierCheck | null) =>
    kestroPostUrl(host, SYSTEM_PATH, sid, { method, params }, {}, 8000);
  return {
    start: () => callDevice('startCheck', { isLanPing: 'true', isWanPing: 'false' }),
    read: async () => {
      const { data } = await callDevice('getCheckResult', null);
      return data?.data?.process ? readEarlierItems(data.data) : undefined;
    },
  };
};

const MIN_GENERATION = 30;
const RESULT_POLLING = { every: 2000, tries: 89 };

/**
 * Runs the main device's self-check to its end, and reports each progress. Throws if the device doesn't finish it in
 * time.
 */
export const runSelfCheck = async (
  checkedDevice: CheckedDevice,
  onProgress: (progress: Progress) => void,
  stopFlag: StopFlag,
) => {
  const isCurrentVersion = judgeNewVersion(checkedDevice.softwareVersion, MIN_GENERATION);
  const { start, read } = isCurrentVersion ? currentCheck(checkedDevice) : earlierCheck(checkedDevice);
  await start();
  const readProgress = async () => {
    const progress = await read();
    if (progress && !stopFlag.stop) onProgress(progress);
    return progress;
  };
  const lastProgress = await poll(readProgress, (progress) => !!progress?.isDone, { ...RESULT_POLLING, stopFlag });
  if (!lastProgress && !stopFlag.stop) throw new Error(I18n.t('deviceCheck.noResult.error'));
  // The full progress bar stays for a moment before the results replace it.
  await commonDelay(500);
};

const NO_RESULT = '1000000013';

/** Shown among the results if the check didn't end. */
export const noResult = (): SelfCheckItem => ({
  ...getDeviceCheckByCode(NO_RESULT),
  checkType: 'check',
  result: 'error',
});
