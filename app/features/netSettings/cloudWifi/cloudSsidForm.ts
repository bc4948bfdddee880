import { formBaseline } from '#/core/changes/formBaseline';
import { changedIn } from '#/core/helpers/changedIn';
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

const newForm: CloudSsidForm = {
  ssidName: '',
  password: '',
  isProtected: true,
  isBridge: true,
  ishidden: false,
  radios: ['1', '2'],
  vlanId: '1',
};

export const cloudFormOf = (ssid?: Ssid): CloudSsidForm => {
  if (!ssid) return newForm;
  return {
    ssidName: ssid.ssidName,
    password: ssid.password ?? '',
    isProtected: ssid.encryptionMode !== 'open' || isPpsk(ssid),
    isBridge: ssid.fowardType === 'bridge',
    ishidden: ssid.ishidden === 'true',
    radios: ['1', '2', '3'].filter((radio) => ssid.relatedRadio?.includes(radio)),
    vlanId: `${ssid.vlanId || ''}`,
  };
};

/** An SSID that stays protected keeps its own kind of protection, such as a key for each user. */
const encryptionOf = ({ isProtected }: CloudSsidForm, ssid?: Ssid) => {
  if (!isProtected) return 'open';
  return (cloudFormOf(ssid).isProtected && ssid?.encryptionMode) || 'wpa_wpa2-psk';
};

const fieldsOf = (form: CloudSsidForm, ssid?: Ssid): Ssid => ({
  ssidName: form.ssidName.trim(),
  password: form.isProtected ? form.password : '',
  encryptionMode: encryptionOf(form, ssid),
  ppskEnable: `${form.isProtected && isPpsk(ssid)}`,
  fowardType: form.isBridge ? 'bridge' : 'nat',
  ishidden: `${form.ishidden}`,
  relatedRadio: [...form.radios].sort().join(),
  vlanId: form.vlanId,
});

/**
 * Returns the fields that the user has changed; all of a new SSID. Those in `earlierTries` were sent before, so they
 * count even if they are back at their first value.
 */
export const cloudChangesOf = (form: CloudSsidForm, ssid?: Ssid, earlierTries: Partial<Ssid>[] = []): Partial<Ssid> => {
  const fields = fieldsOf(form, ssid);
  if (!ssid) return fields;
  return changedIn(fields, formBaseline(fields, fieldsOf(cloudFormOf(ssid), ssid), earlierTries));
};

type Faults = { [Name in keyof CloudSsidForm]?: string };

/**
 * Returns the errors in the form for a Wi-Fi, by field. `ssid`: the Wi-Fi when the form was opened; missing for a new
 * one.
 */
export const cloudFaultsOf = (form: CloudSsidForm, ssid?: Ssid, wanVlans: WanVlan[] = []): Faults => {
  const t = I18n.t;
  const before = cloudFormOf(ssid);
  const needsPassword = form.isProtected && !isPpsk(ssid);
  const isSamePassword = !!ssid && before.isProtected && before.password === form.password;
  const faults: Faults = {
    ssidName: checkSsid(form.ssidName.trim()) ? undefined : t('common.wifiNameFormat'),
    password:
      needsPassword && !isSamePassword && !checkWifiPassword(form.password)
        ? t('customizeScene.wifiPwdFormat')
        : undefined,
    radios: form.radios.length ? undefined : t('EditNetInfo.atleastSelectOneFrequence'),
    vlanId: form.vlanId === before.vlanId ? undefined : vlanFault(form.vlanId, wanVlans),
  };
  return Object.fromEntries(Object.entries(faults).filter(([, fault]) => fault));
};
