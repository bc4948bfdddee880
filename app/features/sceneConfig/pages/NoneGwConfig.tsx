import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { getTimeStamp } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sceneSetUpKey } from '#/model/readKeys';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { newItemBeside, unnamedVlan } from '#/model/scene/config/initNewItem';
import { PlanConflict } from '#/model/scene/config/othersChanges';
import { activeItemsOf } from '#/model/scene/config/SceneChange';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import { NO_RUN } from '#/services/cloud/sceneProbe';
import { applyNoneGw } from './applyScene';
import { putWifi, putWiredNetwork } from './edits';
import { hasRadios, loadNoneGw, MAIN_WLAN_ID } from './loadNoneGw';
import { deleteHandlerFor, freeWlanId } from './openItem';
import { portProblemOf, problemOf } from './planChecks';
import { passwordNoteFor } from './SceneSteps';
import { oldBusinessOf, type SceneState } from './sceneState';
import { useScene } from './useScene';
import { useWaitForDevices } from './useWaitForDevices';

const words = (key: string, params?: object) => I18n.t(`NoneGwConfig.${key}`, params);
const common = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);

/** Returns the kinds of devices that may connect a network without a gateway to the Internet. */
const listUpLinks = () => ['uplinkProvider', 'uplinkRouter', 'uplinkSwitch'].map((key) => ({ status: words(key) }));

type WorkType = SceneBusinessItem['workType'];

/** Returns a Wi-Fi's name or a wired network's address, and the VLAN. */
const detailsOf = ({ isOpen, workType, workName, wireCfg, ipRange, vlan }: SceneBusinessItem) => {
  if (!isOpen) return common('notOpened');
  const detail = workType === 'wireless' ? wireCfg.ssidName : ipRange.ipaddr;
  // A Wi-Fi is often listed by the name that it has on the air.
  return [detail !== workName && detail, `VLAN ${vlan}`].filter(Boolean).join(' | ');
};

/**
 * Returns a new Wi-Fi or wired network for the user to edit. It has a free VLAN or the default one, and no addresses.
 */
const newBusiness = (scene: SceneState, workType: WorkType): SceneBusinessItem => {
  const { wirelessList, lineNetList, loqDevList } = scene;
  const vlans = loqDevList.flatMap(({ loqVlanList = [] }) =>
    loqVlanList.map(({ vlanId }) => ({ vlanId: Number(vlanId), desc: '' })),
  );
  const proposedItem = newItemBeside(workType, { wirelessList, lineNetList, vlans, wanVlanList: [] });
  // The device above gives out the addresses, and may use the proposed one itself.
  const item = { ...proposedItem, ipRange: { ...proposedItem.ipRange, ipaddr: '' } };
  if (workType === 'lineNet') return { ...item, workName: unnamedVlan('lineNet', item.vlan) };
  const vlan = '1';
  const workName = unnamedVlan('wireless', vlan);
  return { ...item, workName, vlan, wireCfg: { ...item.wireCfg, wlanId: freeWlanId(scene) } };
};

/**
 * Lets the user set up a network without a gateway of its own: its Wi-Fis, the wired networks at its switches, and what
 * connects it to the Internet. The devices change only when he presses the button at the foot.
 */
export default function NoneGwConfig({ route }: ScreenProps<'NoneGwConfig'>) {
  const { network, sceneSelected = 'customize', isFirstEnter = false, deviceList = [], opsid = NO_RUN } = route.params;
  const state = useScene(network, (onWait) => loadNoneGw({ network, sceneSelected, deviceList, isFirstEnter }, onWait));
  const { scene, isChanged, waiting, error, retry } = state;
  /** What the page has sent so far. The cloud may have it, even without an answer. */
  const [earlierAttempts] = useState<SceneAttempt[]>([]);
  const [upLinks] = useState(listUpLinks);
  const [upLinkIndex, setUpLinkIndex] = useState(0);
  const [isPickerOpen, setPickerOpen] = useState(false);
  /** `status`: the name of what connects the network to the Internet. */
  const upLinkStatus = upLinks[upLinkIndex] ?? { status: '' };
  const [fault, setFault] = useState<string>();
  /** Sends the user's settings to the cloud, and then opens the page that shows how the devices apply them. */
  const apply = useWrite(
    async (newScene: SceneState) => {
      const startSetTime = getTimeStamp();
      const target = { network, sceneSelected, opsid };
      const { seconds, networks } = await applyNoneGw(target, newScene, earlierAttempts).catch((error) => {
        // Another user has changed the same. What this user applies then is his decision.
        if (error instanceof PlanConflict) state.change((current) => ({ ...current, ...error.plan }));
        throw error;
      });
      return { startSetTime, confPredictSecond: seconds, noneGwConf: { upLinkStatus, ...networks } };
    },
    sceneSetUpKey(network),
    // The page is replaced, because its data is out of date now.
    (result) =>
      replace('PageSceneSetResult', {
        network,
        fromNimbo: true,
        sceneSelected,
        isFirstEnter: true,
        allDeviceList: deviceList,
        ...result,
      }),
    { setFault },
  );

  const change: typeof state.change = (...edit) => {
    setFault(undefined);
    state.change(...edit);
  };
  /** Tells whether the plan can be applied, and shows the user why not. */
  const checkPlan = () => {
    const problem = scene && (problemOf(scene, 'knet') ?? portProblemOf(scene));
    if (problem) toast.showCenterTips(problem, 3000);
    return !problem;
  };
  const wait = useWaitForDevices(network, route, () => scene && checkPlan() && apply.run(scene));
  const onBack = useWayBack(route, isChanged);
  useHeader({ title: common('title'), subtitle: network.networkName, onBack });

  if (!scene) {
    return (
      <Screen>
        {error ? (
          <Failure title={common('initializingFail')} error={error} onRetry={retry} />
        ) : (
          <>
            {waiting ? <Notice tone="primary" text={waiting} /> : null}
            <Skeleton />
          </>
        )}
      </Screen>
    );
  }

  const { wirelessList, lineNetList, loqDevList } = scene;
  /**
   * Opens the editor for a Wi-Fi or wired network. What the user saves there appears on this page. `isEdit`: the page
   * lists the network already.
   */
  const openEditor = (item: SceneBusinessItem, isEdit: boolean) => {
    const params = {
      network,
      fromNimbo: true,
      initState: item,
      before: oldBusinessOf(scene, item),
      isEdit,
      needSetIp: false,
      upLinkStatus,
      allItemList: activeItemsOf([...wirelessList, ...lineNetList]),
      ...(isEdit && { onPressDelete: deleteHandlerFor({ scene, change }, item) }),
    };
    if (item.workType === 'wireless') {
      const getFinalState = (wifi: SceneBusinessItem) => change((currentScene) => putWifi(currentScene, wifi));
      return navigate('NoneGwWirelessItem', { ...params, canSetVlan1: true, getFinalState });
    }
    navigate('NoneGwLineNetItem', {
      ...params,
      initState: item,
      isFirstEnter: false,
      hasTopoSuccess: false,
      loqDevList,
      getFinalState: (nextBusiness, ports) =>
        change((currentScene) => putWiredNetwork(currentScene, nextBusiness, ports)),
    });
  };
  const addBusiness = (workType: WorkType) => {
    if (workType === 'wireless' && !freeWlanId(scene)) return tell('common.notice', common('noNumberFree'));
    openEditor(newBusiness(scene, workType), false);
  };
  /** Lists the Wi-Fis or the wired networks, with a button to add one. */
  const renderBusinesses = (workType: WorkType, items: SceneBusinessItem[], canAdd: boolean) => (
    <>
      {items.length ? (
        <Rows title={words(workType === 'wireless' ? 'wireConfig' : 'lineNetConfig')}>
          {items.map((item) => (
            <Row
              key={item.keyId}
              title={item.workName}
              note={passwordNoteFor(item)}
              value={detailsOf(item)}
              onPress={() => openEditor(item, true)}
            />
          ))}
        </Rows>
      ) : null}
      {canAdd ? (
        <Button icon={<Iconfont name="plus" color={Colors.primary5} />} onPress={() => addBusiness(workType)}>
          {common(workType === 'wireless' ? 'addWirelessNet' : 'addWiredNet')}
        </Button>
      ) : null}
    </>
  );
  const mainWifi = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === MAIN_WLAN_ID);
  // The main device doesn't lead the access points.
  const isWifiSetElsewhere = !scene.canAddSsid && hasRadios(deviceList);
  const canApply = scene.canAddSsid || scene.canAddLineNet;
  return (
    <>
      <Screen
        foot={
          lookOnlyNote(network) ?? (
            <Button
              type="primary"
              disabled={!canApply}
              loading={apply.isBusy || wait.isBusy}
              onPress={() => checkPlan() && wait.run()}
            >
              {common('applySetting')}
            </Button>
          )
        }
      >
        {fault ? <LateNotice tone="danger" text={fault} /> : null}
        {isFirstEnter && mainWifi ? (
          <Notice
            tone="primary"
            text={common('wifiNameTip', { ssidNameEn: mainWifi.wireCfg.ssidName })}
            action={common('edit')}
            onAction={() => openEditor(mainWifi, true)}
          />
        ) : null}
        <Rows note={words('uplinkHelp')}>
          <Row title={words('uplinkTitle')} value={upLinkStatus.status} onPress={() => setPickerOpen(true)} />
        </Rows>
        {isWifiSetElsewhere ? <Notice text={words('noWifiHere')} /> : null}
        {scene.canAddSsid ? renderBusinesses('wireless', wirelessList, wirelessList.length < MOST_PLANNED_SSIDS) : null}
        {scene.canAddLineNet ? renderBusinesses('lineNet', lineNetList, true) : null}
        {canApply || isWifiSetElsewhere ? null : <Empty title={words('nothingToSet')} />}
      </Screen>
      <ListPickerModal
        isOpen={isPickerOpen}
        modalTitle={words('uplinkTitle')}
        dataList={upLinks.map(({ status }) => status)}
        initItem={upLinkStatus.status}
        onCloseModal={(isChosen, choice) => {
          setPickerOpen(false);
          if (isChosen && choice) setUpLinkIndex(choice.scrollIndex);
        }}
      />
      <LoadingModal visible={apply.isBusy} txt={common('settingBeingApplied')} />
    </>
  );
}
