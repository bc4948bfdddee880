import { Card } from '#/components/screen/Card';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { NoneGwAddressForm } from '../address/NoneGwAddressForm';
import { CheckedField } from '../CheckedField';
import { AccessNotices } from './EditNotices';
import { EditorScreen } from './EditorScreen';
import { useItem } from './useItem';
import { WifiFields } from './WifiFields';

/** One Wi-Fi of a network without a gateway. */
export default function NoneGwWirelessItem({ route }: ScreenProps<'NoneGwWirelessItem'>) {
  const t = I18n.t;
  const { initState, isEdit, getFinalState, canSetVlan1 = false, needSetIp = false, upLinkStatus } = route.params;
  const [item, change] = useItem('wireless', initState, () => false);
  return (
    <EditorScreen
      route={route}
      item={item}
      title={t(`pageSceneWirelessItem.${isEdit ? 'edit' : 'add'}WirelessNet`)}
      canDelete={item.keyId > defaultWirelessStartId}
      options={{ canSetVlan1, needSetIp }}
      onSave={() => getFinalState(item)}
    >
      <Card>
        <CheckedField
          label={t('pageSceneWirelessItem.remarkName')}
          value={item.workName}
          rule="aliasName"
          onChangeText={(workName) => change({ workName })}
          placeholder={t('pageSceneWirelessItem.remarkNetName')}
        />
        <WifiFields wifi={item.wireCfg} onChange={(wireCfg) => change({ wireCfg })} />
      </Card>
      <AccessNotices params={route.params} item={item} />
      <NoneGwAddressForm value={item} onChange={change} canSetVlan1={canSetVlan1} upLinkStatus={upLinkStatus} />
    </EditorScreen>
  );
}
