import { formBaseline } from '#/core/changes/formBaseline';
import { Constant } from '#/core/constants/Constant';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { INNER_VLAN } from '#/model/scene/config/sceneDefaults';
import type { WanVlan } from '#/model/scene/readWanVlans';
import { isHidden, isSsidOff, isSteering, isWifi6 } from '#/model/settings/ssidSigns';
import { checkSsid, checkVlan, checkWifiPassword } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';
import { sameSsid } from './ssids';

/** An SSID as the user edits it. */
export type SsidForm = {
  ssidName: string;
  ssidEncode: string;
  password: string;
  open: boolean;
  ishidden: boolean;
  bandSelectEnable: boolean;
  wifi6Enable: boolean;
  enable: boolean;
  isGuest: boolean;
  isNat: boolean;
  /** "1" is 2.4 GHz, "2" is 5 GHz. Empty: none is chosen yet. */
  relatedRadio: string;
  vlanId: string;
  /** Limits each client, in Mbps. */
  qosEnable: boolean;
  upRate: string;
  downRate: string;
  /** Limits all clients together. */
  wlanQosEnable: boolean;
  wlanUpRate: string;
  wlanDownRate: string;
};

const isTrue = (value: unknown) => `${value}` === 'true';

/** The cloud keeps rates in kilobytes; 0 is no limit. */
const mbpsOf = (kilobytes: unknown) => (Number(kilobytes) ? ((Number(kilobytes) * 8) / 1024).toFixed(1) : '');
const kilobytesOf = (mbps: string) => (mbps ? (1024 * Number(Number(mbps).toFixed(1))) / 8 : '');

/** Whether each user has his own key. */
export const isPpsk = (ssid?: Ssid): boolean => isTrue(ssid?.ppskEnable);

/** Without a password, an SSID may still be protected: some clients sign in at a server. */
const isOpen = (ssid: Ssid) => !isPpsk(ssid) && (ssid.encryptionMode ? ssid.encryptionMode === 'open' : !ssid.password);

/** Returns the values of a Wi-Fi as its form shows them. */
export const formOf = (ssid: Ssid, isGuest = false): SsidForm => ({
  ssidName: ssid.ssidName,
  ssidEncode: `${ssid.ssidEncode || 'utf-8'}`,
  password: ssid.password ?? '',
  open: isOpen(ssid),
  ishidden: isHidden(ssid),
  bandSelectEnable: isSteering(ssid),
  wifi6Enable: isWifi6(ssid),
  enable: !isSsidOff(ssid),
  isGuest,
  isNat: ssid.fowardType === 'nat',
  relatedRadio: (ssid.relatedRadio ?? '').replaceAll(' ', ''),
  vlanId: `${ssid.vlanId || 1}`,
  qosEnable: isTrue(ssid.qosEnable),
  upRate: mbpsOf(ssid.upRate),
  downRate: mbpsOf(ssid.downRate),
  wlanQosEnable: isTrue(ssid.wlanQosEnable),
  wlanUpRate: mbpsOf(ssid.wlanUpRate),
  wlanDownRate: mbpsOf(ssid.wlanDownRate),
});

/** Whether the user may choose that clients get addresses of their own: only if the form was opened with VLAN 1. */
export const mayUseNat = (firstForm: SsidForm): boolean => firstForm.vlanId === '1';

/** On a home router, a new SSID starts on the band that the first one leaves free. */
export const newForm = (firstSsid?: Ssid): SsidForm => {
  const otherBands: Record<string, string> = { '1': '2', '2': '1' };
  const takenBand = Number(firstSsid?.wlanId) === 1 ? firstSsid?.relatedRadio : undefined;
  const relatedRadio = otherBands[takenBand ?? ''] ?? '1,2';
  return { ...formOf({ ssidName: '', relatedRadio, axMode: 'true' }), open: false };
};

/** Returns the values of a form as the cloud stores them for a Wi-Fi, or without `fromNimbo` as devices do. */
const fieldsOf = (form: SsidForm, fromNimbo: boolean): Ssid => ({
  ssidName: form.ssidName,
  ssidEncode: form.ssidEncode,
  password: form.open ? '' : form.password,
  // Without a password, clients sign in at a server. The field is then empty in the old and the new form, so that
  // `changesOf` leaves it out, and the SSID keeps its mode.
  encryptionMode: form.open ? 'open' : form.password && 'wpa_wpa2-psk',
  ishidden: `${form.ishidden}`,
  bandSelectEnable: `${form.bandSelectEnable}`,
  axMode: `${form.wifi6Enable}`,
  enable: `${form.enable}`,
  fowardType: form.isNat ? 'nat' : 'bridge',
  relatedRadio: form.relatedRadio,
  vlanId: form.vlanId,
  isGuest: `${form.isGuest}`,
  // Devices then let guests reach the Internet, but not each other.
  ...(fromNimbo ? {} : ({ guest: `${form.isGuest}` } satisfies Partial<Ssid>)),
  ...(Constant.isIntlVersion() &&
    ({
      qosEnable: `${form.qosEnable}`,
      upRate: kilobytesOf(form.upRate),
      downRate: kilobytesOf(form.downRate),
      wlanQosEnable: `${form.wlanQosEnable}`,
      wlanUpRate: kilobytesOf(form.wlanUpRate),
      wlanDownRate: kilobytesOf(form.wlanDownRate),
    } satisfies Partial<Ssid>)),
});

/**
 * Returns the fields that the user has changed; all of a new SSID. Those in `earlierTries` were sent before, so they
 * count even if they are back at their first value.
 */
export const changesOf = (
  form: SsidForm,
  before: SsidForm | undefined,
  fromNimbo: boolean,
  earlierTries: Partial<Ssid>[] = [],
): Partial<Ssid> => {
  const fields = fieldsOf(form, fromNimbo);
  if (!before) return fields;
  return changedIn(fields, formBaseline(fields, fieldsOf(before, fromNimbo), earlierTries));
};

/** Whether clients have to join again. */
export const hasNewAccess = (changes: Partial<Ssid>): boolean =>
  ['ssidName', 'password', 'encryptionMode'].some((field) => field in changes);

const isRate = (text: string) => !text || (/^\d+(\.\d)?$/.test(text) && Number(text) > 0);

/** Whether each encoding writes the name differently. */
export const hasIdeograph = (name: string): boolean => /[\u4e00-\u9fa5\uf900-\ufa2d]/.test(name);

/** Why a Wi-Fi can't get that VLAN. `wanVlans`: those of the Internet lines. */
export const vlanFault = (vlan: string, wanVlans: WanVlan[]): string | undefined => {
  if (!checkVlan(vlan, 1)) return I18n.t('EditNetInfo.vlanTip2');
  if (Number(vlan) === INNER_VLAN) return I18n.t('sceneConfig.innerVlan', { vlan });
  const isTaken = Number(vlan) !== 1 && wanVlans.some(({ vlanId }) => vlanId === Number(vlan));
  return isTaken ? I18n.t('sceneConfig.vlanUsedByWan', { vlan }) : undefined;
};

/** Whether another SSID has the same name on one of the same bands. */
const isNameTaken = ({ ssidName, relatedRadio }: SsidForm, otherSsids: Ssid[]) => {
  const bands = relatedRadio.split(',');
  const sharesBand = (ssid: Ssid) => (ssid.relatedRadio ?? '').split(',').some((band) => bands.includes(band));
  return otherSsids.some((ssid) => ssid.ssidName === ssidName && sharesBand(ssid));
};

type SsidFaults = { [Name in keyof SsidForm]?: string };

/**
 * Returns the errors in the form for a Wi-Fi, by field. Values that the user hasn't changed are no errors.
 * `editedSsid`: the Wi-Fi when the form was opened; missing for a new one.
 */
export const faultsOf = (
  form: SsidForm,
  editedSsid: Ssid | undefined,
  ssidList: Ssid[],
  wanVlans: WanVlan[] = [],
): SsidFaults => {
  const before = editedSsid && formOf(editedSsid);
  const isChanged = (name: keyof SsidForm) => !before || before[name] !== form[name];

  const nameFault = () => {
    if (isChanged('ssidName') && !checkSsid(form.ssidName)) return I18n.t('common.wifiNameFormat');
    if (!isChanged('ssidName') && !isChanged('relatedRadio')) return undefined;
    const otherSsids = ssidList.filter((ssid) => !editedSsid || !sameSsid(ssid, editedSsid));
    return isNameTaken(form, otherSsids) ? I18n.t('customizeScene.wifiNameDuplicate') : undefined;
  };
  const passwordFault = () => {
    const isSamePassword = !!before && !before.open && before.password === form.password;
    const isValid = form.open || isSamePassword || checkWifiPassword(form.password);
    return isValid ? undefined : I18n.t('customizeScene.wifiPwdFormat');
  };
  type Rate = 'upRate' | 'downRate' | 'wlanUpRate' | 'wlanDownRate';
  /** Checks a speed limit: the field that says whether it is on, and its two speeds, of which one may be empty. */
  const limitFaults = (limit: 'qosEnable' | 'wlanQosEnable', rates: Rate[]) => {
    if (!form[limit]) return {};
    const isEmpty = rates.every((name) => !form[name]) && [limit, ...rates].some(isChanged);
    const rateFault = (name: Rate) =>
      isChanged(name) && !isRate(form[name]) ? I18n.t('EditNetInfo.rateRule') : undefined;
    return Object.fromEntries(rates.map((name) => [name, isEmpty ? I18n.t('EditNetInfo.noSpeed') : rateFault(name)]));
  };

  const faults: SsidFaults = {
    ssidName: nameFault(),
    password: passwordFault(),
    relatedRadio: form.relatedRadio ? undefined : I18n.t('EditNetInfo.atleastSelectOneFrequence'),
    vlanId: isChanged('vlanId') ? vlanFault(form.vlanId, wanVlans) : undefined,
    ...limitFaults('qosEnable', ['upRate', 'downRate']),
    ...limitFaults('wlanQosEnable', ['wlanUpRate', 'wlanDownRate']),
  };
  return Object.fromEntries(Object.entries(faults).filter(([, fault]) => fault));
};
