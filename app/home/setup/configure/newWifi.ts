import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { checkHomeKestroPassword } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import type { HomeConfigRequest } from '#/model/create/homeCreation';
import { checkHomeWifiPassword, checkSsid } from '#/model/validators';
import type { HeardWifi, RepeaterConfig } from '#/services/device/repeater';

export type NewWifi = HomeConfigRequest['ssidList'][number];

/** The user's settings for the new home. */
export type Wishes = {
  g2WifiName: string;
  /** If the router repeats another Wi-Fi, both have this password. */
  wifiPassword: string;
  /** The router's own password is that of the Wi-Fi. */
  isSameWfiPsd: boolean;
  kestroPassword: string;
  /** The Wi-Fi that the router repeats. */
  upstream?: HeardWifi;
};

/** An error in the form. */
export type FormFault = { field: 'name' | 'wifiPassword' | 'kestroPassword'; msg: string };

const isOpen = ({ upstream }: Wishes) => upstream?.authMode === 'OPEN';

/** A router that repeats another Wi-Fi has one name for each band. */
const namesOf = ({ g2WifiName, upstream }: Wishes) => (upstream ? [g2WifiName, `${g2WifiName}_5G`] : [g2WifiName]);

/** Chooses the Wi-Fi to repeat. Clears the password of the previous choice. */
export const withUpstream = (wishes: Wishes, upstream: HeardWifi): Wishes => ({
  ...wishes,
  upstream,
  g2WifiName: `${upstream.ssid}_plus`,
  wifiPassword: '',
});

/** Whether the names made from the repeated Wi-Fi's are too long. */
export const isLongWifiName = (upstream: HeardWifi) => !checkSsid(`${upstream.ssid}_plus_5G`);

/** Whether the router's own password has to be asked for. */
export const needsOwnPassword = (wishes: Wishes) => !wishes.isSameWfiPsd || isOpen(wishes);

const passwordOf = (wishes: Wishes) => (isOpen(wishes) ? '' : wishes.wifiPassword);
const devicePasswordOf = (wishes: Wishes) => (needsOwnPassword(wishes) ? wishes.kestroPassword : wishes.wifiPassword);

/** Returns the first field with an error, and the error's text. */
export const findFault = (wishes: Wishes): FormFault | undefined => {
  if (!namesOf(wishes).every(checkSsid)) {
    return { field: 'name', msg: I18n.t(wishes.upstream ? 'createNet.repeaterNameRule' : 'createNet2.inputWiFiName') };
  }
  if (!isOpen(wishes) && !checkHomeWifiPassword(wishes.wifiPassword)) {
    return { field: 'wifiPassword', msg: I18n.t('createNet2.inputWiFiPwd') };
  }
  const { isValid, msg } = checkHomeKestroPassword(wishes.kestroPassword);
  return needsOwnPassword(wishes) && !isValid ? { field: 'kestroPassword', msg } : undefined;
};

/** Returns the Wi-Fis to create: one for both bands, or one for each band if the router repeats another Wi-Fi. */
export const ssidListOf = (wishes: Wishes): NewWifi[] => {
  const ssidNames = namesOf(wishes);
  return ssidNames.map(
    (ssidName, index): NewWifi => ({
      ssidName,
      password: passwordOf(wishes),
      relatedRadio: ssidNames.length > 1 ? `${index + 1}` : '1,2',
      wlanId: `${index + 1}`,
    }),
  );
};

/**
 * Returns the settings with which the router repeats another Wi-Fi (`upstream`). The router's own Wi-Fi gets the same
 * password. `wishes`: what the user has entered.
 */
const repeaterConfigFor = (wishes: Wishes, upstream: HeardWifi, lnid: string, networkName: string): RepeaterConfig => {
  const { authMode, encrypType, channel, extCh, bssid, ssidEncode, type } = upstream;
  const [ssid, ssid5G] = namesOf(wishes);
  const password = passwordOf(wishes);
  const pwd = devicePasswordOf(wishes);
  return {
    host: {
      repeater: {
        enable: 'true',
        ssid: upstream.ssid,
        ssidPwd: password,
        wpaPsk: password,
        rssi: `${upstream.rssi}`,
        authMode,
        encrypType,
        channel,
        extCh,
        bssid,
        ssidEncode,
        kestroPassword: pwd,
        ssid2G: ssid,
        ssid5G,
        newSsidPwd: password,
      },
      radio: type === '5G' ? '5G' : '24G',
      wifi: { ssid, key: password, ssid5G, encryption: '' },
    },
    lnid,
    networkName,
    parentGroupId: `${getDefaultPgId()}`,
    pwd,
  };
};

type HomeSettings = Pick<HomeConfigRequest, 'networkName' | 'networkMgrPwd' | 'ssidList' | 'repeaterConfig'>;

/** Returns all settings of the router but those of its Internet line. */
export const settingsOf = (wishes: Wishes, lnid: string, networkName: string): HomeSettings => ({
  networkName,
  networkMgrPwd: devicePasswordOf(wishes),
  ssidList: ssidListOf(wishes),
  ...(wishes.upstream &&
    ({
      repeaterConfig: repeaterConfigFor(wishes, wishes.upstream, lnid, networkName),
    } satisfies Partial<HomeSettings>)),
});
