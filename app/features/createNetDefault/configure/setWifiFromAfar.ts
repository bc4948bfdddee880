import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { accessOf, demandReplaced, type FirstWifi, type WifiOutcome } from '#/model/create/setFirstWifi';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { demandOwnDevice } from '#/model/onSite/ownNetwork';
import { kestroSetWireless } from '#/model/onSite/wireless';
import { getWireless } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { errorMessage } from '#/services/device/DeviceError';

/** Without `msg`, the user reads only that the Wi-Fi can't be set. */
const refused = (msg = ''): WifiOutcome => ({ state: 'refused', msg });

/**
 * Gives a network that the phone isn't near its first Wi-Fi, through the main device at `mainDeviceUrl`. Asks the user
 * for the device's password if the phone doesn't know it. Never throws: a failure is in the result.
 */
export const setWifiFromAfar = async (
  network: NetworkRecord,
  wantedWifi: FirstWifi,
  mainDeviceUrl: string,
): Promise<WifiOutcome> => {
  const target: NetworkRecord = { ...network, mainDeviceUrl };
  const access = accessOf(wantedWifi);
  /** Returns whether the device has the new Wi-Fi. Keeps what it reads on the network's record. */
  const isSet = async () => {
    const [firstSsid] = await getWireless(target, false, true);
    return firstSsid?.ssidName === access.ssidName && (firstSsid.password ?? '') === access.password;
  };
  try {
    const askForPassword = () => askDevicePassword(I18n.t('createNet.needCorrectDevicePwd'));
    const login = await openWithPassword(network, deviceAt(mainDeviceUrl).open, askForPassword);
    // No known password was right, and the user has typed no other.
    if (!login) return refused();
    await demandOwnDevice(network, mainDeviceUrl, login.session);
    target.kestroUserToken = login.session;
    target.kestroPassword = login.password;
    const [firstSsid, ...otherSsids] = await getWireless(target, false);
    if (!firstSsid) return refused();
    // Throws if another user has set the Wi-Fi meanwhile.
    demandReplaced(firstSsid, wantedWifi);
    await makeChange(
      () => ensureSuccess(kestroSetWireless(target, [{ ...firstSsid, ...access }, ...otherSsids])),
      isSet,
    );
    return { state: 'done', msg: '' };
  } catch (error) {
    return refused(errorMessage(error));
  }
};
