import { formBaseline } from '#/core/changes/formBaseline';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import { demandUnchanged } from '#/model/settings/demandUnchanged';
import { isBoosted } from '#/model/settings/ssidSigns';
import type { HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import { checkHomeWifiPassword, checkSsid } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';
import { isFactoryName } from './ssids';

/** A home's Wi-Fi as it is edited. */
export type HomeWifiForm = {
  /** What both bands have in common. */
  ssid: Ssid;
  g2SsidName: string;
  /** Not used while both bands have one name. */
  g5SsidName: string;
  isDualfrequency: boolean;
};

export const on5G = (name: string): string => `${name}_5G`;

const newSsidFor = (type: HomeWifiGroup['type']): Ssid => ({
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
});

export const homeFormOf = ({ type, ssidList }: HomeWifiGroup): HomeWifiForm => {
  const findOnBand = (band: string) => ssidList.find(({ relatedRadio = '' }) => [band, '1,2'].includes(relatedRadio));
  const g2Ssid = findOnBand('1');
  const g5Ssid = findOnBand('2');
  const ssid = g2Ssid ?? g5Ssid;
  return {
    ssid: ssid ?? newSsidFor(type),
    g2SsidName: g2Ssid?.ssidName ?? '',
    g5SsidName: g5Ssid?.ssidName ?? '',
    isDualfrequency: ssid?.relatedRadio === '1,2',
  };
};

/** Returns the names in use: without that for 5 GHz if both bands have one name. */
const namesOf = ({ g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm): Omit<HomeWifiForm, 'ssid'> => ({
  g2SsidName,
  g5SsidName: isDualfrequency ? '' : g5SsidName,
  isDualfrequency,
});

/**
 * Returns one of a home's Wi-Fis as it is now, with the user's edits of the form. Throws if another user has changed
 * the same fields or switched the Wi-Fi off since the form was opened. `earlierTries`: what this form has sent before.
 */
export const withEdits = (
  currentGroup: HomeWifiGroup,
  before: HomeWifiForm,
  form: HomeWifiForm,
  earlierTries: HomeWifiForm[] = [],
): HomeWifiForm => {
  if (!currentGroup.ssidList.length) return form;
  const currentForm = homeFormOf(currentGroup);
  const currentSsid = currentForm.ssid;
  const currentNames = namesOf(currentForm);

  const baseline = formBaseline(form, before, earlierTries);
  const newNames = changedIn(namesOf(form), namesOf(baseline));
  const ssidChanges = changedIn(form.ssid, baseline.ssid);

  // If the form was opened for a new Wi-Fi, another user may have created one since.
  const shownName = before.g2SsidName || before.g5SsidName || currentSsid.ssidName;
  // After an earlier try, the changes may be the form's own.
  if (!earlierTries.length) {
    demandUnchanged(shownName, currentNames, namesOf(before), newNames);
    demandUnchanged(shownName, currentSsid, before.ssid, ssidChanges);
  }
  // Saving switches the Wi-Fi on, but another user may have thrown out guests by switching it off.
  const isSwitchedOff = before.ssid.enable === 'true' && currentSsid.enable === 'false';
  if (isSwitchedOff) throw new Error(I18n.t('NetSceneSmart.changedMeanwhile', { name: shownName }));
  return { ...currentNames, ...newNames, ssid: { ...currentSsid, ...ssidChanges } };
};

const isOnOneBand = ({ g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm) =>
  !isDualfrequency && !g2SsidName !== !g5SsidName;

/** Whether the 5 GHz name is made from the 2.4 GHz one. */
export const isNameDerived = (form: HomeWifiForm): boolean => {
  const { g2SsidName, g5SsidName } = form;
  return !isOnOneBand(form) && (!g2SsidName || !g5SsidName || g5SsidName === on5G(g2SsidName));
};

/** The numbers of each group's SSIDs: first for 2.4 GHz or both bands, then for 5 GHz alone. */
const groupNumbers = { master: [1, 2], smart: [3, 4], guest: [8, 7] } as const;

const isOfGroup = ({ wlanId }: Ssid, type: HomeWifiGroup['type']): boolean =>
  groupNumbers[type].some((number) => number === Number(wlanId));

/** The hours in which the home's Wi-Fi is on, from its first SSID. */
const hoursOf = ([main]: Ssid[]): Partial<Ssid> =>
  main?.tmngt ? { tmngt: main.tmngt, supportTmngt: main.supportTmngt } : {};

/**
 * Returns the fields that the two SSIDs of a Wi-Fi don't share: their ids in the cloud, and whether games have
 * priority.
 */
const unsharedFieldsOf = (ssid?: Ssid) => {
  const names = ['id', 'ssid_id', 'xpressEnable'];
  return Object.fromEntries(Object.entries(ssid ?? {}).filter(([name]) => names.includes(name)));
};

/** Returns the number for a group's SSID on both bands: its present one or, for a new SSID, the first of the group. */
const dualBandNumberOf = (type: HomeWifiGroup['type'], currentSsids: Ssid[]): number => {
  const [firstNumber] = groupNumbers[type];
  const usedNumbers = currentSsids
    .filter((ssid) => isOfGroup(ssid, type) && ssid.relatedRadio === '1,2')
    .map(({ wlanId }) => Number(wlanId));
  return usedNumbers.includes(firstNumber) ? firstNumber : (usedNumbers[0] ?? firstNumber);
};

/**
 * Returns the SSIDs that make up one of a home's Wi-Fis (`type`) as the form has it: one for both bands, or one for
 * each band that has a name. All are switched on, a new one at the same hours of the week as the others.
 * `currentSsids`: all SSIDs of the home now.
 */
export const homeSsidsOf = (
  { ssid, g2SsidName, g5SsidName, isDualfrequency }: HomeWifiForm,
  type: HomeWifiGroup['type'],
  fromNimbo: boolean,
  currentSsids: Ssid[],
): Ssid[] => {
  const ssidWith = (ssidName: string, relatedRadio: string, number: number): Ssid => {
    const { id: _id, ssid_id: _ssidId, ...sharedFields } = ssid;
    const currentSsid = currentSsids.find(({ wlanId }) => Number(wlanId) === number);
    return {
      ...hoursOf(currentSsids),
      ...sharedFields,
      ...unsharedFieldsOf(currentSsid),
      ssidName,
      relatedRadio,
      wlanId: fromNimbo ? number : `${number}`,
      enable: 'true',
    };
  };

  if (isDualfrequency) {
    const dualBandSsid = ssidWith(g2SsidName, '1,2', dualBandNumberOf(type, currentSsids));
    // If games had priority on one band, they get it on both.
    const boostedSsid = currentSsids.find((otherSsid) => isOfGroup(otherSsid, type) && isBoosted(otherSsid));
    return [boostedSsid ? { ...dualBandSsid, xpressEnable: boostedSsid.xpressEnable } : dualBandSsid];
  }
  const [g2Number, g5Number] = groupNumbers[type];
  const ssids: Ssid[] = [];
  if (g2SsidName) ssids.push(ssidWith(g2SsidName, '1', g2Number));
  if (g5SsidName) ssids.push(ssidWith(g5SsidName, '2', g5Number));
  return ssids;
};

/** Changes the name. The open Wi-Fi of a new router gets a password with its first own name. */
export const withName = (form: HomeWifiForm, g2SsidName: string): HomeWifiForm => {
  const { ssid } = form;
  const isNewRouter = ssid.encryptionMode === 'open' && isFactoryName(form.g2SsidName);
  return { ...form, g2SsidName, ssid: isNewRouter ? { ...ssid, encryptionMode: 'wpa_wpa2-psk' } : ssid };
};

type HomeWifiFaults = { g2SsidName?: string; g5SsidName?: string; password?: string };

/**
 * Returns the errors in the form for a home's Wi-Fi, by field. `before`: the form as it was opened. If the Wi-Fi was
 * only on one band then, the name for the other band may stay empty.
 */
export const homeFaultsOf = (
  form: HomeWifiForm,
  otherGroups: HomeWifiGroup[],
  before?: HomeWifiForm,
): HomeWifiFaults => {
  const mayBeEmpty = !!before && isOnOneBand(before) && isOnOneBand(form);
  const nameFault = (ssidName: string) => {
    if (!ssidName && mayBeEmpty) return undefined;
    if (!checkSsid(ssidName)) return I18n.t('createNet2.inputWiFiName');
    const isTaken = otherGroups.some(({ ssidList }) => ssidList.some((ssid) => ssid.ssidName === ssidName));
    return isTaken ? I18n.t('customizeScene.wifiNameDuplicate') : undefined;
  };
  const { ssid } = form;
  const isPasswordValid = ssid.encryptionMode === 'open' || checkHomeWifiPassword(ssid.password ?? '');
  const faults = {
    g2SsidName: nameFault(form.g2SsidName),
    g5SsidName: form.isDualfrequency ? undefined : nameFault(form.g5SsidName),
    password: isPasswordValid ? undefined : I18n.t('createNet2.inputWiFiPwd'),
  };
  return Object.fromEntries(Object.entries(faults).filter(([, fault]) => fault));
};
