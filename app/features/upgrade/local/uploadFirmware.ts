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

// These functions send a file from the phone to a device, which installs it. They return '' or why it failed. A device that has
// the file and doesn't answer may be installing it: that is no failure, and its version is checked later.

type OnProgress = (percent: number) => void;

const track = ({ versionCode }: DevFirmwareEntry, serialNumber?: string) =>
  trackEvent(eventRecords.clickExperienceUpgrade, {
    upgradeTime: dayjs().format('YYYY-MM-DD HH:mm:ss'),
    destVersion: versionCode,
    ...(serialNumber && { serialNumber }),
  });

type UploadFields = { isPersist?: 'true'; isPykAll?: 'true' };

/** Has no time limit. The address contains the session, so it isn't logged. */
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

const refused = (reason: string | number) => I18n.t('utils.failedUploadVersionFileReturn', { reason });

const faultIn = ({ status, text }: HttpReply): string => {
  if (status < 200 || status > 299) return I18n.t('utils.failedUploadVersionFile');
  if (status !== 200 || !text) return refused(status);
  const { invalid, error, msg } = (parseJson(text) ?? {}) as { invalid?: unknown; error?: string; msg?: string };
  return Number(invalid) === 1 ? refused(error || msg || text) : '';
};

const notSent = (error: unknown): string => {
  console.log('firmware not sent', error);
  return I18n.t('utils.failedUploadVersionFile');
};

/** Devices that may have a file without installing it: they didn't answer, or refused to install it. */
const uninstalled = new Set<string>();

const uploadTo =
  (install: typeof upgradeDevice, more?: UploadFields) =>
  async (host: string, sid: string, sn: string | undefined, firmware: DevFirmwareEntry, onProgress: OnProgress) => {
    const place = `${host} ${sn}`;
    if (!uninstalled.has(place)) {
      const busy = await isDeviceUpgrading(host, sid, sn, false);
      if (busy.success) return busy.message;
    }
    track(firmware, sn);
    const url = deviceUrl(host, '/cgi-bin/luci/api/upload/upgradeLocal?auth={sid}', sid);
    uninstalled.add(place);
    const reply = await upload(url, firmware, onProgress, { isPersist: 'true', ...more }).catch(notSent);
    if (typeof reply === 'string') return reply;
    uninstalled.delete(place);
    const fault = faultIn(reply);
    if (fault) return fault;
    return isConfirmed(ensureSuccess(install(host, sid, true))).then(
      () => '',
      () => {
        uninstalled.add(place);
        return I18n.t('utils.failedPerformUpgrade');
      },
    );
  };

/** To a gateway, a router or an access point. */
export const doDeviceUpGrade = uploadTo(upgradeDevice);

const toBridges = uploadTo(upgradePykDevice, { isPykAll: 'true' });

/** To a wireless bridge, for all bridges of its network. */
export const doDevicePykUpGrade = (host: string, sid: string, firmware: DevFirmwareEntry, onProgress: OnProgress) =>
  toBridges(host, sid, undefined, firmware, onProgress);

/**
 * To a smart switch, which installs the file by itself. Returns when the upload has begun; `onEnd` is called when it ends.
 * `token`: the switch's password, or the finished value for newer ones.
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
  track(firmware, sn);
  const Authorization = token.startsWith('Digest username=')
    ? token
    : `Basic ${textToBase64(`${DEVICE_ADMIN_USER}:${token}`)}`;
  let isOut = false;
  const tell = (percent: number) => {
    isOut = percent === 100;
    onProgress(percent);
  };
  upload(`http://${host}/httpupg.cgi`, firmware, tell, {}, { 'Req-From': 'mobile', Authorization })
    .then(faultIn, (error) => (isOut ? '' : notSent(error)))
    .then(onEnd);
  return '';
};
