import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { defaultWirelessStartId } from '#/model/scene/config/sceneDefaults';
import { NoneGwAddressForm } from '../address/NoneGwAddressForm';
import { AccessNotices, LastNumberNotice } from './EditNotices';
import { EditorScreen } from './EditorScreen';
import { NamedWifi } from './NamedWifi';
import { useItem } from './useItem';

/** Lets the user add or edit a Wi-Fi of a network without a gateway: its name, password, VLAN and addresses. */
export default function NoneGwWirelessItem({ route }: ScreenProps<'NoneGwWirelessItem'>) {
  const t = I18n.t;
  const { initState, isEdit, getFinalState, canSetVlan1 = false, needSetIp = false, upLinkStatus } = route.params;
  const hasSwitch = () => false;
  const [item, change] = useItem('wireless', initState, hasSwitch);
  // The network always keeps its first Wi-Fi.
  const canDelete = item.keyId > defaultWirelessStartId;
  return (
    <EditorScreen
      route={route}
      item={item}
      title={t(`pageSceneWirelessItem.${isEdit ? 'edit' : 'add'}WirelessNet`)}
      canDelete={canDelete}
      options={{ canSetVlan1, needSetIp }}
      onSave={() => getFinalState(item)}
    >
      <LastNumberNotice {...{ initState, isEdit }} />
      <NamedWifi item={item} onChange={change} required />
      <NoneGwAddressForm value={item} onChange={change} canSetVlan1={canSetVlan1} upLinkStatus={upLinkStatus} />
      <AccessNotices params={route.params} item={item} />
    </EditorScreen>
  );
}
