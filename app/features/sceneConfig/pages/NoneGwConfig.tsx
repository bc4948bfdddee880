import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { getTimeStamp } from '#/core/helpers/time';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useSinglePress } from '#/core/useSinglePress';
import { sceneSetUpKey } from '#/model/readKeys';
import { newItemBeside } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { Tried } from '#/model/scene/config/withoutTries';
import { applyNoneGw } from './applyScene';
import { inUse, opened, presentOf, takeWired, takeWireless } from './edits';
import { hasRadios, loadNoneGw, MAIN_WLAN_ID } from './loadNoneGw';
import { freeWlanId, remover } from './openItem';
import { openNote } from './SceneSteps';
import type { SceneState } from './sceneState';
import { useScene } from './useScene';
import { useSettled } from './useSettled';

const words = (key: string, params?: object) => I18n.t(`NoneGwConfig.${key}`, params);
const common = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);

/** Returns the kinds of devices that may be above such a network. */
const upLinks = () => ['uplinkProvider', 'uplinkRouter', 'uplinkSwitch'].map((key) => ({ status: words(key) }));

type Kind = SceneBusinessItem['workType'];

const textOf = ({ isOpen, workType, workName, wireCfg, ipRange, vlan }: SceneBusinessItem) => {
  if (!isOpen) return common('notOpened');
  const first = workType === 'wireless' ? wireCfg.ssidName : ipRange.ipaddr;
  // The Wi-Fi and its network often have the same name.
  return [first !== workName && first, `VLAN ${vlan}`].filter(Boolean).join(' | ');
};

/** Sets up a network without a gateway of its own: its Wi-Fis, and the wired networks at its switches. */
export default function NoneGwConfig({ route }: ScreenProps<'NoneGwConfig'>) {
  const { network, sceneSelected = 'customize', isFirstEnter = false, deviceList = [], opsid = -1 } = route.params;
  const { scene, isChanged, change, waiting, error, retry } = useScene(network, (note) =>
    loadNoneGw({ network, sceneSelected, deviceList, isFirstEnter }, note),
  );
  const [tried] = useState<Tried[]>([]);
  const [links] = useState(upLinks);
  const [upLink, setUpLink] = useState(0);
  const [isChoosing, setChoosing] = useState(false);
  const upLinkStatus = links[upLink] ?? { status: '' };
  const [fault, setFault] = useState<string>();
  const apply = useWrite(
    async (work: SceneState) => {
      const startSetTime = getTimeStamp();
      return { startSetTime, confPredictSecond: await applyNoneGw({ network, sceneSelected, opsid }, work, tried) };
    },
    sceneSetUpKey(network),
    // The page is replaced, because its data is out of date now.
    (sent) =>
      replace('PageSceneSetResult', {
        network,
        fromNimbo: true,
        sceneSelected,
        isFirstEnter: true,
        allDeviceList: deviceList,
        noneGwConf: { upLinkStatus, wirelessList: scene?.wirelessList ?? [], lineNetList: scene?.lineNetList ?? [] },
        ...sent,
      }),
    { setFault },
  );

  const settled = useSettled(network, route, () => scene && apply.run(scene));
  const submit = useSinglePress(settled.run);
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
  const open = (item: SceneBusinessItem, isEdit: boolean) => {
    const params = {
      network,
      fromNimbo: true,
      initState: item,
      before: presentOf(scene, item),
      isEdit,
      needSetIp: false,
      upLinkStatus,
      allItemList: inUse([...wirelessList, ...lineNetList]),
      ...(isEdit && { onPressDelete: remover({ scene, change }, item) }),
    };
    if (item.workType === 'wireless') {
      const getFinalState = (nextBusiness: SceneBusinessItem) =>
        change((currentScene) => takeWireless(currentScene, nextBusiness));
      return navigate('NoneGwWirelessItem', { ...params, canSetVlan1: true, getFinalState });
    }
    navigate('NoneGwLineNetItem', {
      ...params,
      initState: opened(scene, item),
      isFirstEnter: false,
      hasTopoSuccess: false,
      loqDevList,
      getFinalState: (nextBusiness, ports) => change((currentScene) => takeWired(currentScene, nextBusiness, ports)),
    });
  };
  const add = (kind: Kind) => {
    const vlans = loqDevList.flatMap(({ loqVlanList = [] }) =>
      loqVlanList.map(({ vlanId }) => ({ vlanId: Number(vlanId), desc: '' })),
    );
    const proposed = newItemBeside(kind, { wirelessList, lineNetList, vlans, wanVlanList: [] });
    // The device above gives out the addresses, and may use the proposed one itself.
    const item = { ...proposed, ipRange: { ...proposed.ipRange, ipaddr: '' } };
    if (kind === 'lineNet') return open({ ...item, workName: common('unnamedWiredNet', { vlanEn: item.vlan }) }, false);
    const vlan = '1';
    const workName = common('unnamedWirelessNet', { vlanEn: vlan });
    const wireCfg = { ...item.wireCfg, wlanId: freeWlanId(scene) };
    open({ ...item, workName, vlan, wireCfg }, false);
  };
  const block = (kind: Kind, items: SceneBusinessItem[], canAdd: boolean) => (
    <>
      {items.length ? (
        <Rows title={words(kind === 'wireless' ? 'wireConfig' : 'lineNetConfig')}>
          {items.map((item) => (
            <Row
              key={item.keyId}
              title={item.workName}
              note={openNote(item)}
              value={textOf(item)}
              onPress={() => open(item, true)}
            />
          ))}
        </Rows>
      ) : null}
      {canAdd ? (
        <Button icon={<Iconfont name="plus" color={Colors.primary5} />} onPress={() => add(kind)}>
          {common(kind === 'wireless' ? 'addWirelessNet' : 'addWiredNet')}
        </Button>
      ) : null}
    </>
  );
  const main = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === MAIN_WLAN_ID);
  const isWithoutWifi = !scene.canAddSsid && hasRadios(deviceList);
  const canApply = scene.canAddSsid || scene.canAddLineNet;
  return (
    <>
      <Screen
        foot={
          lookOnlyNote(network) ?? (
            <Button type="primary" disabled={!canApply} loading={apply.isBusy || settled.isBusy} onPress={submit}>
              {common('applySetting')}
            </Button>
          )
        }
      >
        {fault ? <Notice tone="danger" text={fault} /> : null}
        {isFirstEnter && main ? (
          <Notice
            tone="primary"
            text={common('wifiNameTip', { ssidNameEn: main.wireCfg.ssidName })}
            action={common('edit')}
            onAction={() => open(main, true)}
          />
        ) : null}
        <Rows note={words('uplinkHelp')}>
          <Row title={words('uplinkTitle')} value={upLinkStatus.status} onPress={() => setChoosing(true)} />
        </Rows>
        {isWithoutWifi ? <Notice text={words('noWifiHere')} /> : null}
        {scene.canAddSsid ? block('wireless', wirelessList, wirelessList.length < scene.mostSsids) : null}
        {scene.canAddLineNet ? block('lineNet', lineNetList, true) : null}
        {canApply || isWithoutWifi ? null : <Empty title={words('nothingToSet')} />}
      </Screen>
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={words('uplinkTitle')}
        dataList={links.map(({ status }) => status)}
        initItem={upLinkStatus.status}
        onCloseModal={(isChosen, choice) => {
          setChoosing(false);
          if (isChosen && choice) setUpLink(choice.scrollIndex);
        }}
      />
      <LoadingModal visible={apply.isBusy} txt={common('settingBeingApplied')} />
    </>
  );
}
