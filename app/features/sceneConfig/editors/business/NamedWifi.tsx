import { useState } from 'react';
import { Card } from '#/components/screen/Card';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { CheckedField } from '../CheckedField';
import { WifiFields } from './WifiFields';

type Props = {
  item: SceneBusinessItem;
  onChange: (fields: Partial<SceneBusinessItem>) => void;
  /** Whether the user can name the Wi-Fi's network. */
  canRename?: boolean;
  required?: boolean;
  showsPassword?: boolean;
};

/**
 * Shows fields for a Wi-Fi's name and password, and for the label that the app shows for it. The label follows the name
 * until the user changes it. `canRename`: whether he may.
 */
export function NamedWifi({ item, onChange, canRename = true, required, showsPassword }: Props) {
  const [isNamed, setNamed] = useState(false);
  const { workName, wireCfg } = item;
  return (
    <Card>
      <CheckedField
        label={I18n.t('pageSceneWirelessItem.remarkName')}
        required={required && canRename}
        value={workName}
        rule="aliasName"
        onChangeText={(name) => {
          setNamed(true);
          onChange({ workName: name });
        }}
        placeholder={I18n.t('pageSceneWirelessItem.remarkNetName')}
        editable={canRename}
      />
      <WifiFields
        required={required}
        showsPassword={showsPassword}
        wifi={wireCfg}
        onChange={(wifi) => {
          const isRenamed = wifi.ssidName !== wireCfg.ssidName && !isNamed;
          onChange({ wireCfg: wifi, ...(isRenamed && { workName: wifi.ssidName }) });
        }}
      />
    </Card>
  );
}
