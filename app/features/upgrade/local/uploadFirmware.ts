import dayjs from 'dayjs';
import { textToBase64 } from '#/core/base64';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';
import type { HttpReply } from '#/platform/http';
import { isDeviceUpgrading, upgradeDevice, upgradePykDevice } from '#/services/device/firmware';
import { deviceUrl } from '#/services/device/transport';
import { exchange, parseJson } from '#/services/exchange';
import { loqSetUpgradeConfig } from '#/services/switch/loqSetUpgradeConfig';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { firmwarePath } from './firmwareNeed';

// These functions send a file from the phone to a device, which installs it. They return '' or why it failed. A device
// that has the file and doesn't answer may be installing it: that is no failure, and its version is checked later.

type OnProgress = (percent: number) => void;

const trackUpgrade = ({ versionCode }: DevFirmwareEntry, serialNumber?: string) =>
  trackEvent(eventRecords.clickExperienceUpgrade, {
    upgradeTime: dayjs().format('YYYY-MM-DD HH:mm:ss'),
    destVersion: versionCode,
    ...(serialNumber && { serialNumber }),
  });

type UploadFields = { isPersist?: 'true'; isPykAll?: 'true' };

/**
 * Sends a firmware file to an address of a device, and returns its reply. Has no time limit. The address contains the
 * session, so it isn't logged.
 */
const upload = async (
  url: string,
  { fileName }: DevFirmwareEntry,
  onProgress: OnProgress,
  fields: UploadFields = {},
  headers?: Record<string, string>,
) => {
  const form = new FormData();
  form.append('file', await files.uploadSource(firmwarePath(fileName), fileName, 'application/x-gzip'));
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  const onUploadProgress = ({ loaded, total }: { loaded: number; total?: number }) =>
    total && onProgress(Math.floor((loaded / total) * 100));
  return exchange(url, form, { method: 'POST', headers, onUploadProgress }, 2 ** 31 - 1, false);
};

const refusalText = (reason: string | number) => I18n.t('utils.failedUploadVersionFileReturn', { reason });

/** Returns why a device has refused the file, or '' if it has taken it. */
const faultIn = ({ status, text }: HttpReply): string => {
  if (status < 200 || status > 299) return I18n.t('utils.failedUploadVersionFile');
  if (status !== 200 || !text) return refusalText(status);
  const { invalid, error, msg } = (parseJson(text) ?? {}) as { invalid?: unknown; error?: string; msg?: string };
  return Number(invalid) === 1 ? refusalText(error || msg || text) : '';
};

const noteNotSent = (error: unknown): string => {
  console.log('firmware not sent', error);
  return I18n.t('utils.failedUploadVersionFile');
};

/** Devices that may have a file without installing it: they didn't answer, or refused to install it. */
const unfinishedUploads = new Set<string>();

/**
 * Returns a function that sends a firmware file to a device and then has it installed by the command `install`. That
 * function returns '' or why it failed. If the device is already upgrading, it sends nothing and returns that.
 */
const uploaderFor =
  (install: typeof upgradeDevice, extraFields?: UploadFields) =>
  async (host: string, sid: string, sn: string | undefined, firmware: DevFirmwareEntry, onProgress: OnProgress) => {
    const deviceKey = `${host} ${sn}`;
    // A device that has a file says that it is upgrading, even if an earlier try has only left the file there.
    if (!unfinishedUploads.has(deviceKey)) {
      const runningUpgrade = await isDeviceUpgrading(host, sid, sn, false);
      if (runningUpgrade.success) return runningUpgrade.message;
    }
    trackUpgrade(firmware, sn);
    const url = deviceUrl(host, '/cgi-bin/luci/api/upload/upgradeLocal?auth={sid}', sid);
    unfinishedUploads.add(deviceKey);
    const reply = await upload(url, firmware, onProgress, { isPersist: 'true', ...extraFields }).catch(noteNotSent);
    if (typeof reply === 'string') return reply;
    unfinishedUploads.delete(deviceKey);
    const fault = faultIn(reply);
    if (fault) return fault;
    return isConfirmed(ensureSuccess(install(host, sid, true))).then(
      () => '',
      () => {
        unfinishedUploads.add(deviceKey);
        return I18n.t('utils.failedPerformUpgrade');
      },
    );
  };

/** Sends firmware to a gateway, a router or an access point. */
export const doDeviceUpGrade = uploaderFor(upgradeDevice);

const uploadToBridges = uploaderFor(upgradePykDevice, { isPykAll: 'true' });

/** Sends firmware to a wireless bridge, for all bridges of its network. */
export const doDevicePykUpGrade = (host: string, sid: string, firmware: DevFirmwareEntry, onProgress: OnProgress) =>
  uploadToBridges(host, sid, undefined, firmware, onProgress);

/**
 * Sends firmware to a smart switch, which installs it by itself. Returns '' when the upload has begun, or why it can't;
 * `onEnd` gets '' or the fault when it ends. `token`: the switch's password, or for newer switches the whole
 * `Authorization` header.
 */
export const doLoqUpGrade = async (
  host: string,
  token: string,
  sn: string,
  firmware: DevFirmwareEntry,
  onProgress: OnProgress,
  onEnd: (fault: string) => void = () => {},
): Promise<string> => {
  const { code, msg = '' } = await loqSetUpgradeConfig(host, token);
  if (code !== 0) return msg || I18n.t('utils.failedPerformUpgrade');
  trackUpgrade(firmware, sn);
  const Authorization = token.startsWith('Digest username=')
    ? token
    : `Basic ${textToBase64(`${DEVICE_ADMIN_USER}:${token}`)}`;
  let isFileSent = false;
  const tell = (percent: number) => {
    isFileSent = percent === 100;
    onProgress(percent);
  };
  // Once the switch has the whole file, it may install it without an answer.
  upload(`http://${host}/httpupg.cgi`, firmware, tell, {}, { 'Req-From': 'mobile', Authorization })
    .then(faultIn, (error) => (isFileSent ? '' : noteNotSent(error)))
    .then(onEnd);
  return '';
};
