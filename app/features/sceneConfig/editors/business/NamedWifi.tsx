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
  /** Whether the label follows the Wi-Fi's name until the user changes the label. */
  labelFollows?: boolean;
  required?: boolean;
  showsPassword?: boolean;
};

/** Shows fields for a Wi-Fi's name and password, and for the label that the app shows for it. */
export function NamedWifi({ item, onChange, canRename = true, labelFollows, required, showsPassword }: Props) {
  const [isLabelEdited, setLabelEdited] = useState(false);
  const { workName, wireCfg } = item;
  return (
    <Card>
      <CheckedField
        label={I18n.t('pageSceneWirelessItem.remarkName')}
        required={required && canRename}
        value={workName}
        rule="aliasName"
        onChangeText={(name) => {
          setLabelEdited(true);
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
          const takesName = labelFollows && wifi.ssidName !== wireCfg.ssidName && !isLabelEdited;
          onChange({ wireCfg: wifi, ...(takesName && { workName: wifi.ssidName }) });
        }}
      />
    </Card>
  );
}
