import { formatDateTime } from '#/core/helpers/format';
import { withTimeout } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { doDeviceUpGrade } from '#/features/upgrade';
import { nbGetSysinfo } from '#/services/device/bridges/bridgeCare';
import { heldFirmware, type RunAtBridge } from './olderBridge';

/** A phone that has lost the Wi-Fi of the bridge may not notice for hours. */
const SENDING_TIMEOUT_MS = 10 * 60 * 1000;

/** Reads the bridge's version, and the firmware that the phone has for it. */
export const readUpgrade = async (weburl: string, sid: string) => {
  const sysinfo = await nbGetSysinfo(weburl, sid, true);
  return { sysinfo, firmware: await heldFirmware(sysinfo) };
};

/**
 * Sends an older wireless bridge the firmware that the phone has for it, and tells the progress. Ends when the
 * installation begins.
 */
export const sendFirmware = (runAtBridge: RunAtBridge, tell: (percent: number) => void): Promise<void> =>
  runAtBridge(async (weburl, sid) => {
    const { sysinfo, firmware } = await readUpgrade(weburl, sid);
    if (!firmware) throw new Error(I18n.t('netBridgeMng.noNewerHeld'));
    const { serial_num: serialNumber, product_class: deviceType, software_version: curVersion } = sysinfo;
    trackEvent(eventRecords.nbClickUpgrade, {
      upgradeTime: formatDateTime(Date.now(), 'yyyy-MM-dd hh:mm:ss'),
      serialNumber,
      deviceType,
      curVersion,
      destVersion: firmware.versionCode,
    });
    const sending = doDeviceUpGrade(weburl, sid, serialNumber, firmware, tell);
    const fault = await withTimeout(sending, SENDING_TIMEOUT_MS).catch(() => I18n.t('utils.failedUploadVersionFile'));
    if (fault) throw new Error(fault);
  });
