import { I18n } from '#/core/text/I18n';
import type { WanVlan } from '#/model/scene/readWanVlans';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import type { Ssid } from '#/services/device/wireless';
import { vlanFault } from '../wifi/ssidForm';

export type CloudSsidForm = {
  ssidName: string;
  password: string;
  /** With a password, or with a key for each user. */
  isProtected: boolean;
  isBridge: boolean;
  ishidden: boolean;
  /** "1", "2" and "3". */
  radios: string[];
  vlanId: string;
};

const isPpsk = (ssid?: Ssid) => ssid?.ppskEnable === 'true';

export const cloudFormOf = (ssid?: Ssid): CloudSsidForm =>
  ssid
    ? {
        ssidName: ssid.ssidName,
        password: ssid.password ?? '',
        isProtected: ssid.encryptionMode !== 'open' || isPpsk(ssid),
        isBridge: ssid.fowardType === 'bridge',
        ishidden: ssid.ishidden === 'true',
        radios: ['1', '2', '3'].filter((radio) => ssid.relatedRadio?.includes(radio)),
        vlanId: `${ssid.vlanId || ''}`,
      }
    : {
        ssidName: '',
        password: '',
        isProtected: true,
        isBridge: true,
        ishidden: false,
        radios: ['1', '2'],
        vlanId: '1',
      };

/** An SSID that stays protected keeps its own kind of protection, such as a key for each user. */
const fieldsOf = (form: CloudSsidForm, ssid?: Ssid): Ssid => ({
  ssidName: form.ssidName.trim(),
  password: form.isProtected ? form.password : '',
  encryptionMode: form.isProtected ? (cloudFormOf(ssid).isProtected && ssid?.encryptionMode) || 'wpa_wpa2-psk' : 'open',
  ppskEnable: `${form.isProtected && isPpsk(ssid)}`,
  fowardType: form.isBridge ? 'bridge' : 'nat',
  ishidden: `${form.ishidden}`,
  relatedRadio: [...form.radios].sort().join(),
  vlanId: form.vlanId,
});

/**
 * Returns the fields that the user has changed; all of a new SSID. Those in `tried` were sent before, so they count even if they
 * are back at their first value.
 */
export const cloudChangesOf = (form: CloudSsidForm, ssid?: Ssid, tried: Partial<Ssid>[] = []): Partial<Ssid> => {
  const currentSsid = fieldsOf(form, ssid);
  if (!ssid) return currentSsid;
  const oldSsid = fieldsOf(cloudFormOf(ssid), ssid);
  const isTried = (name: string) => tried.some((otherSsid) => name in otherSsid);
  const changes = Object.entries(currentSsid).filter(
    ([name, value]) => value !== oldSsid[name as keyof Ssid] || isTried(name),
  );
  return Object.fromEntries(changes);
};

type Faults = { [Name in keyof CloudSsidForm]?: string };

export const cloudFaultsOf = (form: CloudSsidForm, ssid?: Ssid, wanVlans: WanVlan[] = []): Faults => {
  const t = I18n.t;
  const oldSsid = cloudFormOf(ssid);
  const needsPassword = form.isProtected && !isPpsk(ssid);
  const isKept = !!ssid && oldSsid.isProtected && oldSsid.password === form.password;
  const faults: Faults = {
    ssidName: checkSsid(form.ssidName.trim()) ? undefined : t('common.wifiNameFormat'),
    password:
      needsPassword && !isKept && !checkWifiPassword(form.password) ? t('customizeScene.wifiPwdFormat') : undefined,
    radios: form.radios.length ? undefined : t('EditNetInfo.atleastSelectOneFrequence'),
    vlanId: form.vlanId === oldSsid.vlanId ? undefined : vlanFault(form.vlanId, wanVlans),
  };
  return Object.fromEntries(Object.entries(faults).filter(([, fault]) => fault));
};
