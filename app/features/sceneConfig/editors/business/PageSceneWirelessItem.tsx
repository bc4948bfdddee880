import { Notice } from '#/components/screen/Notice';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultWirelessStartId, udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { vlanQuestionFor } from '../address/addressQuestions';
import { withFreeAddresses } from '../address/freeAddresses';
import { HighSettingForm } from '../address/HighSettingForm';
import { useVlanOffer } from '../address/useVlanOffer';
import { HelpButton } from '../HelpButton';
import { AccessNotices, LastNumberNotice } from './EditNotices';
import { EditorScreen } from './EditorScreen';
import { LimitBlock } from './LimitBlock';
import { NamedWifi } from './NamedWifi';
import { useItem } from './useItem';

const GUEST_WLAN_ID = 8;

/** Whether the Wi-Fi belongs to the scene. The user has added the others. */
const isPreset = ({ keyId }: SceneBusinessItem) => keyId < udfineItemStartId;
/** Whether the Wi-Fi can be switched off. The main one always stays on. */
const hasSwitch = (item: SceneBusinessItem) => isPreset(item) && item.keyId !== defaultWirelessStartId;

/**
 * Lets the user add or edit a Wi-Fi behind a gateway: its name, password, VLAN and addresses. A Wi-Fi that the app
 * proposes itself can also get a speed limit, and be switched off unless it is the main one.
 */
export default function PageSceneWirelessItem({ route }: ScreenProps<'PageSceneWirelessItem'>) {
  const t = I18n.t;
  const params = withFreeAddresses(route.params);
  const {
    network,
    initState,
    isEdit,
    getFinalState,
    canSetVlan1 = false,
    canSetDhcpPostion,
    wanVlanList,
    onlyRead,
  } = params;
  const [item, change] = useItem('wireless', initState, hasSwitch);
  const offerVlanAddresses = useVlanOffer(params, change);
  const { isOpen, workName, wireCfg, flowCfg } = item;
  const isAddedByUser = !isPreset(item);
  return (
    <EditorScreen
      route={route}
      item={item}
      title={t(`pageSceneWirelessItem.${isEdit ? 'edit' : 'add'}WirelessNet`)}
      canDelete={isAddedByUser}
      options={{ canSetVlan1, wanVlanList }}
      asksFirst={() => offerVlanAddresses(item)}
      riskOf={(nextBusiness, oldBusiness) => vlanQuestionFor(nextBusiness, oldBusiness, wanVlanList)}
      onSave={() => getFinalState(item)}
    >
      {hasSwitch(item) ? (
        <Rows>
          <SwitchRow
            title={workName}
            right={<HelpButton network={network} topic={item.key} />}
            value={isOpen}
            disabled={onlyRead}
            onChange={(isOn) => change({ isOpen: isOn })}
          />
        </Rows>
      ) : null}
      {isOpen ? (
        <>
          <LastNumberNotice {...{ initState, isEdit }} />
          <NamedWifi
            item={item}
            onChange={change}
            canRename={isAddedByUser}
            labelFollows
            required
            showsPassword={!isEdit}
          />
          {!isAddedByUser && flowCfg.enable ? <LimitBlock flowCfg={flowCfg} onChange={change} /> : null}
          <HighSettingForm
            value={item}
            onChange={change}
            canSetVlan1={canSetVlan1}
            canSetDhcpPosition={canSetDhcpPostion && wireCfg.wlanId !== GUEST_WLAN_ID}
          />
          {wireCfg.wlanId === GUEST_WLAN_ID && item.vlan === '1' ? (
            <Notice text={t('NetSceneSmart.guestsInOwn')} />
          ) : null}
          <AccessNotices params={route.params} item={item} />
        </>
      ) : null}
    </EditorScreen>
  );
}
