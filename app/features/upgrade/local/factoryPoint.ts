import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { ping } from '#/services/device/measurement';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { heldFirmware, isMadeFor, isNeedUpgrade, newestOf } from './firmwareNeed';
import { openSession } from './openSession';

// A new access point has its own Wi-Fi, and answers there at a fixed address.

export const FACTORY_ADDRESS = 'http://10.44.77.254';
const FACTORY_SSID_PREFIX = '@Tolvar-s';

/** Returns why no new access point can be reached over this Wi-Fi, or undefined if one can. */
export const refuseWifi = async (ssid: string): Promise<string | undefined> => {
  await commonDelay(3000);
  const answer = await ping(new URL(FACTORY_ADDRESS).hostname, 6);
  if (!answer || answer.lossRate === 100) return I18n.t('localUpgrade.cannotConnWifi');
  return ssid.startsWith(FACTORY_SSID_PREFIX) ? undefined : I18n.t('localUpgrade.conn2WifiBeginwith');
};

/**
 * Signs in to a new access point, and returns the session with the firmware that it should get. Returns undefined if
 * the user cancels. Throws with a text for the user if there is no newer firmware on the phone.
 */
export const prepareFactoryPoint = async () => {
  const session = await openSession(FACTORY_ADDRESS, { kestroPassword: DEVICE_FACTORY_PASSWORD });
  if (!session) return undefined;
  const { sid } = session;
  const info = await kestroSysinfoUrl(FACTORY_ADDRESS, sid, true).catch(() => {
    throw new Error(I18n.t('localUpgrade.getDeviceFailed'));
  });
  const { product_class: model = '', software_version: software = '', serial_num: sn = '' } = info;
  const { target } = await isNeedUpgrade(model, info.hardware_version, software);
  // If the list doesn't have the model, it's unknown whether this is the newest firmware.
  const isListed = heldFirmware().some((entry) => isMadeFor(newestOf(entry), model, info.hardware_version));
  if (!isListed) throw new Error(I18n.t('localUpgrade.notKnown', { model }));
  if (!target) throw new Error(I18n.t('localUpgrade.newVersion', { sn, version: software }));
  const firmware = newestOf(target);
  if (!target.existFirmwareFile) {
    throw new Error(I18n.t('localUpgrade.firmwareNoDownload', { model, version: firmware.versionCode }));
  }
  return { sid, sn, firmware };
};
