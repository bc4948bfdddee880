/*
 * Edits a Wi-Fi's name and password without keeping any state. Each change of a text goes to
 * `onChange` as a new Wi-Fi object, and the owner must pass it back as `wifi` for the field to
 * show it.
 */
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { CheckedField } from '../CheckedField';

/**
 * Other fields of `wireCfg`, such as `wlanId`, have no input here and survive because both
 * handlers spread `wifi` first.
 */
type Wifi = SceneBusinessItem['wireCfg'];
type Props = {
  wifi: Wifi;
  /**
   * Applies to the name only. An empty password just adds a sentence to the help.
   */
  required?: boolean;
  /** Shows the password, because it was generated and the user doesn't know it yet. */
  showsPassword?: boolean;
  onChange: (wifi: Wifi) => void;
};

/** Shows fields for a Wi-Fi's name and password. */
export function WifiFields({ wifi, required, showsPassword, onChange }: Props) {
  const t = I18n.t;
  return (
    <>
      <CheckedField
        label={t('pageSceneWirelessItem.name')}
        required={required}
        isSsid
        value={wifi.ssidName}
        rule="ssidNameScene"
        onChangeText={(ssidName) => onChange({ ...wifi, ssidName })}
        placeholder={t('pageSceneWirelessItem.pleaseInputSsid')}
        autoCorrect={false}
      />
      <CheckedField
        label={t('pageSceneWirelessItem.password')}
        help={sentences(t('components.needsWifiPassword'), !wifi.ssidPassword && t('pageSceneWirelessItem.openWifi'))}
        value={wifi.ssidPassword}
        rule="ssidPassword"
        onChangeText={(ssidPassword) => onChange({ ...wifi, ssidPassword })}
        placeholder={t('pageSceneWirelessItem.wifiPassword')}
        secureTextEntry={!showsPassword}
      />
    </>
  );
}
