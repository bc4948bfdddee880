import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import type { Ssid } from '#/services/device/wireless';
import type { Flag } from '#/services/Flag';

const GUEST_WLAN_ID = 8;

const yes = (value?: Flag): Flag => (value === 'true' ? 'true' : 'false');
/** Returns '' for a rate that is empty or 0. */
const rate = (value?: number | string) => value || '';
const isEmpty = (value: unknown) => !value || (typeof value === 'object' && !Object.keys(value).length);

/**
 * A Wi-Fi that is protected by other means than a password stays so, unless the user has changed its password or made
 * it open or closed.
 */
const encryptionModeOf = (knownSsid: Ssid, editedSsid: Ssid) => {
  const { encryptionMode = knownSsid.encryptionMode, password = '' } = editedSsid;
  if (Constant.isIntlVersion() && editedSsid.encryptionMode) return encryptionMode;
  const wasOpen = knownSsid.encryptionMode === 'open';
  const isOpen = encryptionMode === 'open';
  if (password === (knownSsid.password ?? '') && isOpen === wasOpen) return knownSsid.encryptionMode;
  return password && (wasOpen || !isOpen) ? 'wpa_wpa2-psk' : 'open';
};

const fieldsOf = (editedSsid: Ssid): Ssid => ({
  ...editedSsid,
  // Fields that the edited entry lacks here are deleted.
  ssidEncode: editedSsid.ssidEncode,
  password: editedSsid.password,
  ishidden: editedSsid.ishidden,
  relatedRadio: editedSsid.relatedRadio,
  fowardType: editedSsid.fowardType || 'bridge',
  bandSelectEnable: editedSsid.bandSelectEnable || 'false',
  vlanId: editedSsid.vlanId || '1',
  enable: editedSsid.enable || 'true',
  isGuest: editedSsid.isGuest || 'false',
});

const intlFieldsOf = (editedSsid: Ssid): Partial<Ssid> => ({
  qosEnable: yes(editedSsid.qosEnable),
  wlanQosEnable: yes(editedSsid.wlanQosEnable),
  upRate: rate(editedSsid.upRate),
  downRate: rate(editedSsid.downRate),
  wlanUpRate: rate(editedSsid.wlanUpRate),
  wlanDownRate: rate(editedSsid.wlanDownRate),
  ppskEnable: yes(editedSsid.ppskEnable),
  authEntity: editedSsid.authEntity || {},
  authEnable: isEmpty(editedSsid.authEntity) ? 'false' : 'true',
  radiusServerAll: editedSsid.radiusServerAll || [],
});

const intlNames = Object.keys(intlFieldsOf({ ssidName: '' }));

const withoutIntlFields = (editedSsid: Ssid) =>
  Object.fromEntries(Object.entries(editedSsid).filter(([name]) => !intlNames.includes(name))) as Ssid;

/**
 * Returns the list of Wi-Fis to send after the user has edited it. Those that the cloud has get the edited fields, new
 * ones are added as they are, and those that the edited list leaves out go. A new Wi-Fi for guests gets its fixed
 * number; throws if there is one already.
 */
export const mergeSsidLists = (cloudSsids: Ssid[], editedSsids: Ssid[]): Ssid[] => {
  let hasGuest = cloudSsids.some(({ wlanId, isGuest }) => wlanId === GUEST_WLAN_ID && isGuest === 'true');
  return editedSsids.map((ssid): Ssid => {
    if (typeof ssid.wlanId !== 'number') {
      if (ssid.isGuest !== 'true') return ssid;
      if (hasGuest) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
      hasGuest = true;
      ssid.wlanId = GUEST_WLAN_ID;
      return ssid;
    }
    const knownSsid = cloudSsids.find(({ wlanId }) => wlanId === ssid.wlanId);
    if (!knownSsid) return ssid;
    const editedFields = Constant.isIntlVersion()
      ? { ...fieldsOf(ssid), ...intlFieldsOf(ssid) }
      : fieldsOf(withoutIntlFields(ssid));
    return { ...knownSsid, ...editedFields, encryptionMode: encryptionModeOf(knownSsid, ssid) };
  });
};
