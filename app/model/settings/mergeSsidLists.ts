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
 * A Wi-Fi that is protected by other means than a password stays so, unless the user has changed its password or made it
 * open or closed.
 */
const encryptionModeOf = (knownSsid: Ssid, edited: Ssid) => {
  const { encryptionMode = knownSsid.encryptionMode, password = '' } = edited;
  if (Constant.isIntlVersion() && edited.encryptionMode) return encryptionMode;
  const wasOpen = knownSsid.encryptionMode === 'open';
  const isOpen = encryptionMode === 'open';
  if (password === (knownSsid.password ?? '') && isOpen === wasOpen) return knownSsid.encryptionMode;
  return password && (wasOpen || !isOpen) ? 'wpa_wpa2-psk' : 'open';
};

const fieldsOf = (edited: Ssid): Ssid => ({
  ...edited,
  // Fields that the edited entry lacks here are deleted.
  ssidEncode: edited.ssidEncode,
  password: edited.password,
  ishidden: edited.ishidden,
  relatedRadio: edited.relatedRadio,
  fowardType: edited.fowardType || 'bridge',
  bandSelectEnable: edited.bandSelectEnable || 'false',
  vlanId: edited.vlanId || '1',
  enable: edited.enable || 'true',
  isGuest: edited.isGuest || 'false',
});

const intlFieldsOf = (edited: Ssid): Partial<Ssid> => ({
  qosEnable: yes(edited.qosEnable),
  wlanQosEnable: yes(edited.wlanQosEnable),
  upRate: rate(edited.upRate),
  downRate: rate(edited.downRate),
  wlanUpRate: rate(edited.wlanUpRate),
  wlanDownRate: rate(edited.wlanDownRate),
  ppskEnable: yes(edited.ppskEnable),
  authEntity: edited.authEntity || {},
  authEnable: isEmpty(edited.authEntity) ? 'false' : 'true',
  radiusServerAll: edited.radiusServerAll || [],
});

const intlNames = Object.keys(intlFieldsOf({ ssidName: '' }));

const withoutIntlFields = (edited: Ssid) =>
  Object.fromEntries(Object.entries(edited).filter(([name]) => !intlNames.includes(name))) as Ssid;

/**
 * Returns the list of Wi-Fis to send after the user has edited it. Those that the cloud has get the edited fields, new
 * ones are added as they are, and those that the edited list leaves out go. A new Wi-Fi for guests gets its fixed
 * number; throws if there is one already.
 */
export const mergeSsidLists = (inCloud: Ssid[], edited: Ssid[]): Ssid[] => {
  let hasGuest = inCloud.some(({ wlanId, isGuest }) => wlanId === GUEST_WLAN_ID && isGuest === 'true');
  return edited.map((ssid): Ssid => {
    if (typeof ssid.wlanId !== 'number') {
      if (ssid.isGuest !== 'true') return ssid;
      if (hasGuest) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
      hasGuest = true;
      ssid.wlanId = GUEST_WLAN_ID;
      return ssid;
    }
    const knownSsid = inCloud.find(({ wlanId }) => wlanId === ssid.wlanId);
    if (!knownSsid) return ssid;
    const editedFields = Constant.isIntlVersion()
      ? { ...fieldsOf(ssid), ...intlFieldsOf(ssid) }
      : fieldsOf(withoutIntlFields(ssid));
    return { ...knownSsid, ...editedFields, encryptionMode: encryptionModeOf(knownSsid, ssid) };
  });
};
