import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { isBoosted } from '#/model/settings/ssidSigns';
import type { HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import { checkHomeWifiPassword, checkSsid } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';
import { isFactoryName, withArrived } from './ssids';

/** A home's Wi-Fi as it is edited. */
export type HomeWifiForm = {
  /** What both bands have in common. */
  ssid: Ssid;
  g2SsidName: string;
  /** Empty while both bands have one name. */
  g5SsidName: string;
  isDualfrequency: boolean;
};

const isOn = (band: string) => (ssid: Ssid) => [band, '1,2'].includes(ssid.relatedRadio ?? '');
export const on5G = (name: string): string => `${name}_5G`;

export const homeFormOf = ({ type, ssidList }: HomeWifiGroup): HomeWifiForm => {
  const [g2, g5] = [ssidList.find(isOn('1')), ssidList.find(isOn('2'))];
  const ssid = g2 ?? g5;
  return {
    ssid: ssid ?? {
      ssidName: '',
      fowardType: 'bridge',
      // Devices call it `guest`, the cloud `isGuest`.
      guest: `${type === 'guest'}`,
      isGuest: `${type === 'guest'}`,
      encryptionMode: 'wpa_wpa2-psk',
      ssidEncode: 'utf-8',
      password: '',
      ishidden: 'false',
      bandSelectEnable: 'false',
      axMode: 'true',
    },
    g2SsidName: g2?.ssidName ?? '',
    g5SsidName: g5?.ssidName ?? '',
    isDualfrequency: ssid?.relatedRadio === '1,2',
  };
};

/** Clears the 5 GHz name if both bands have one name. */
const withOwnNames = (form: HomeWifiForm): HomeWifiForm => (form.isDualfrequency ? { ...form, g5SsidName: '' } : form);

/**
 * Applies the user's edits to the Wi-Fi as it is `currentGroup`. Throws if another user has changed the same fields. `tried`: earlier
 * tries of this form, which may have arrived.
 */
export const withEdits = (
  currentGroup: HomeWifiGroup,
  before: HomeWifiForm,
  form: HomeWifiForm,
  tried: HomeWifiForm[] = [],
): HomeWifiForm => {
  if (!currentGroup.ssidList.length) return form;
  const { ssid, ...names } = withOwnNames(homeFormOf(currentGroup));
  const seenForm = withArrived(withOwnNames(before), tried.map(withOwnNames), names);
  const seenSsid = withArrived(
    before.ssid,
    tried.map((otherForm) => otherForm.ssid),
    ssid,
  );
  const { ssid: _, ...renamed } = changedIn(withOwnNames(form), seenForm);
  const changes = changedIn(form.ssid, seenSsid);
  // If the form was opened for a new Wi-Fi, another user may have created one since.
  const name = before.g2SsidName || before.g5SsidName || ssid.ssidName;
  demandUnchanged(name, names, seenForm, renamed);
  demandUnchanged(name, ssid, seenSsid, changes);
  return { ...names, ...renamed, ssid: { ...ssid, ...changes } };
};

const isOnOneBand = ({ g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm) =>
  !isDualfrequency && !g2SsidName !== !g5SsidName;

/** Whether the 5 GHz name is made from the 2.4 GHz one. */
export const isNameDerived = (form: HomeWifiForm): boolean => {
  const { g2SsidName, g5SsidName } = form;
  return !isOnOneBand(form) && (!g2SsidName || !g5SsidName || g5SsidName === on5G(g2SsidName));
};

/** The numbers of each group's SSIDs: first for 2.4 GHz or both bands, then for 5 GHz alone. */
const places = { master: [1, 2], smart: [3, 4], guest: [8, 7] } as const;

const isOfGroup = ({ wlanId }: Ssid, type: HomeWifiGroup['type']): boolean =>
  places[type].some((place) => place === Number(wlanId));

/** The hours in which the home's Wi-Fi is on, from its first SSID. */
const hoursOf = ([main]: Ssid[]): Partial<Ssid> =>
  main?.tmngt ? { tmngt: main.tmngt, supportTmngt: main.supportTmngt } : {};

/** The fields that the two SSIDs of a Wi-Fi don't share: their ids in the cloud, and whether games have priority. */
const ownFields = ['id', 'ssid_id', 'xpressEnable'];

const ownOf = (ssid?: Ssid) =>
  Object.fromEntries(Object.entries(ssid ?? {}).filter(([name]) => ownFields.includes(name)));

/** Returns the group's SSIDs to write. New ones get the hours of the others. `currentSsids`: all SSIDs that are there now. */
export const homeSsidsOf = (
  { ssid, g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm,
  type: HomeWifiGroup['type'],
  fromNimbo: boolean,
  currentSsids: Ssid[],
): Ssid[] => {
  const entry = (ssidName: string, relatedRadio: string, position: number): Ssid => {
    const { id: _id, ssid_id: _ssidId, ...shared } = ssid;
    const wlanId = fromNimbo ? position : `${position}`;
    return {
      ...hoursOf(currentSsids),
      ...shared,
      ...ownOf(currentSsids.find((otherSsid) => Number(otherSsid.wlanId) === position)),
      ssidName,
      relatedRadio,
      wlanId,
      enable: 'true',
    };
  };
  const [g2, g5] = places[type];
  if (isDualfrequency) {
    const groupSsids = currentSsids.filter(
      (otherSsid) => isOfGroup(otherSsid, type) && otherSsid.relatedRadio === '1,2',
    );
    const isElsewhere = groupSsids[0] && !groupSsids.some(({ wlanId }) => Number(wlanId) === g2);
    const whole = entry(g2SsidName, '1,2', isElsewhere ? Number(groupSsids[0]?.wlanId) : g2);
    // If games had priority on one band, they get it on both.
    const boosted = currentSsids.find((otherSsid) => isOfGroup(otherSsid, type) && isBoosted(otherSsid));
    return [boosted ? { ...whole, xpressEnable: boosted.xpressEnable } : whole];
  }
  return [...(g2SsidName ? [entry(g2SsidName, '1', g2)] : []), ...(g5SsidName ? [entry(g5SsidName, '2', g5)] : [])];
};

/** Changes the name. The open Wi-Fi of a new router gets a password with its first own name. */
export const renamed = (form: HomeWifiForm, g2SsidName: string): HomeWifiForm => {
  const { ssid } = form;
  const isAsItCame = ssid.encryptionMode === 'open' && isFactoryName(form.g2SsidName);
  return { ...form, g2SsidName, ssid: isAsItCame ? { ...ssid, encryptionMode: 'wpa_wpa2-psk' } : ssid };
};

type HomeWifiFaults = { g2SsidName?: string; g5SsidName?: string; password?: string };

/** `before`: the form as it was opened. A Wi-Fi on one band alone may stay so. */
export const homeFaultsOf = (
  form: HomeWifiForm,
  otherGroups: HomeWifiGroup[],
  before?: HomeWifiForm,
): HomeWifiFaults => {
  const mayBeEmpty = !!before && isOnOneBand(before) && isOnOneBand(form);
  const name = (ssidName: string) => {
    if (!ssidName && mayBeEmpty) return undefined;
    if (!checkSsid(ssidName)) return I18n.t('createNet2.inputWiFiName');
    const isTaken = otherGroups.some(({ ssidList }) => ssidList.some((ssid) => ssid.ssidName === ssidName));
    return isTaken ? I18n.t('customizeScene.wifiNameDuplicate') : undefined;
  };
  const { ssid } = form;
  const isSafe = ssid.encryptionMode === 'open' || checkHomeWifiPassword(ssid.password ?? '');
  const faults = {
    g2SsidName: name(form.g2SsidName),
    g5SsidName: form.isDualfrequency ? undefined : name(form.g5SsidName),
    password: isSafe ? undefined : I18n.t('createNet2.inputWiFiPwd'),
  };
  return Object.fromEntries(Object.entries(faults).filter(([, fault]) => fault));
};
