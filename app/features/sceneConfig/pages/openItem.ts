import { askToConfirm } from '#/components/overlay/askToConfirm';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { freeNumber, GUEST_WLAN_ID, newItemBeside, withOwnRange } from '#/model/scene/config/initNewItem';
import type { SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  inUse,
  opened,
  presentOf,
  removeItem,
  takeFlow,
  takeIptv,
  takeLoops,
  takeSnooping,
  takeTimes,
  takeWired,
  takeWireless,
  withPolicies,
} from './edits';
import type { SceneState } from './sceneState';

export type SceneContext = {
  network: NetworkRecord;
  masterType: NetworkType;
  /** The network has a scene already. */
  isSetUp: boolean;
  scene: SceneState;
  change: (edit: (scene: SceneState) => SceneState, isWritten?: boolean) => void;
  hasTopo: boolean;
  /** Whether to explain wired networks, which happens once for a new network. */
  wiredHelp: { isDue: boolean };
};

const words = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);
const tip = (key: string) => toast.showCenterTips(words(key), 2000);

/** Returns a free Wi-Fi number. Those of deleted Wi-Fis stay taken, because devices would give a new one the old settings. */
export const freeWlanId = ({ wirelessList, before }: SceneState): number =>
  freeNumber([...wirelessList, ...before.wirelessList].map(({ wireCfg }) => Number(wireCfg.wlanId)));

const common = ({ network, scene }: SceneContext) => ({
  network,
  fromNimbo: true,
  allItemList: inUse([...scene.wirelessList, ...scene.lineNetList]),
  networkVlanDhcpList: scene.networkVlanDhcpList,
  wanVlanList: scene.wanVlanList,
  canSetDhcpPostion: scene.canSetDhcpPostion,
});

const riskOf = ({ workType, wireCfg }: SceneBusinessItem) =>
  workType === 'wireless'
    ? sentences(I18n.t('netInfo.deleteWifi', { name: wireCfg.ssidName }), I18n.t('netInfo.deleteWifiTip'))
    : words('confirmDelete');

const areGuests = ({ wireCfg }: SceneBusinessItem) => Number(wireCfg.wlanId) === GUEST_WLAN_ID;

/** Tells whether the user may delete a business. Devices always keep a Wi-Fi, and one besides the guests' has to stay, too. */
const mayRemove = ({ wirelessList, before }: SceneState, item: SceneBusinessItem) => {
  const had = inUse(before.wirelessList);
  const otherBusinesses = inUse(wirelessList).filter(({ keyId }) => keyId !== item.keyId);
  if (item.workType !== 'wireless' || !had.length) return true;
  return areGuests(item) || had.every(areGuests) ? otherBusinesses.length > 0 : !otherBusinesses.every(areGuests);
};

export const remover =
  ({ scene, change }: Pick<SceneContext, 'scene' | 'change'>, item: SceneBusinessItem) =>
  (editor: { goBack: () => void }) => {
    if (!mayRemove(scene, item)) return tell('common.notice', I18n.t('netInfo.deleteAllNetTip'));
    askToConfirm(riskOf(item), () => {
      change((currentScene) => removeItem(currentScene, item));
      editor.goBack();
    });
  };

/** Returns what new businesses must not overlap. Deleted ones count, too: a new one would be mistaken for them. */
const aroundOf = (scene: SceneState) => ({
  ...scene,
  wirelessList: [...scene.wirelessList, ...scene.before.wirelessList],
  lineNetList: [...scene.lineNetList, ...scene.before.lineNetList],
  vlans: scene.networkVlanDhcpList,
});

const openWireless = (context: SceneContext, item: SceneBusinessItem, isEdit: boolean) =>
  navigate('PageSceneWirelessItem', {
    ...common(context),
    initState: withOwnRange(item, aroundOf(context.scene)),
    before: presentOf(context.scene, item),
    isEdit,
    // In a new network, guests need a VLAN of their own.
    canSetVlan1: context.isSetUp || Number(item.wireCfg.wlanId) !== GUEST_WLAN_ID,
    getFinalState: (nextBusiness) => context.change((scene) => takeWireless(scene, nextBusiness)),
    ...(isEdit && { onPressDelete: remover(context, item) }),
  });

/** Tells whether wired networks can have ports. A command-line router offers none. */
const hasPorts = ({ loqDevList, gateWayInfo }: SceneState) =>
  loqDevList.length > 0 || gateWayInfo?.productType !== 'GATEWAY';

const openWired = (context: SceneContext, item: SceneBusinessItem, isEdit: boolean) => {
  const { scene, hasTopo, change, wiredHelp } = context;
  if (!hasPorts(scene)) return tip('haveSwTip');
  navigate('PageSceneLineNetItem', {
    ...common(context),
    initState: opened(scene, item),
    before: presentOf(scene, item),
    isEdit,
    isFirstEnter: wiredHelp.isDue,
    hasTopoSuccess: hasTopo,
    loqDevList: scene.loqDevList,
    gwDevList: scene.gateWayInfo ? [scene.gateWayInfo] : [],
    vuPortSelected: scene.vuPortSelected,
    vuLinkTlDevPorts: scene.vuLinkTlDevPorts,
    lanPortIdList: scene.lanPortIdList,
    getFinalState: (nextBusiness, ports) => change((currentScene) => takeWired(currentScene, nextBusiness, ports)),
    ...(isEdit && { onPressDelete: remover(context, item) }),
  });
  wiredHelp.isDue = false;
};

export const openItem = (context: SceneContext, item: SceneBusinessItem) => {
  if (item.needUpdate) return tip('versionLowerTip');
  (item.workType === 'wireless' ? openWireless : openWired)(context, item, true);
};

export const newWireless = (scene: SceneState): SceneBusinessItem => {
  const item = newItemBeside('wireless', aroundOf(scene));
  const ssidName = words('customWifi', { keyIdEn: item.keyId });
  const wireCfg = { wlanId: freeWlanId(scene), ssidName, ssidPassword: settings.newWifiPassword };
  return { ...item, workName: words('unnamedWirelessNet', { vlanEn: item.vlan }), wireCfg };
};

export const newWired = (scene: SceneState): SceneBusinessItem => {
  const item = newItemBeside('lineNet', aroundOf(scene));
  return { ...item, workName: words('unnamedWiredNet', { vlanEn: item.vlan }) };
};

/** Opens the editor for a new business. The scene gets it only when the user saves it there. */
export const addItem = (context: SceneContext, workType: SceneBusinessItem['workType']) =>
  workType === 'lineNet'
    ? openWired(context, newWired(context.scene), false)
    : openWireless(context, newWireless(context.scene), false);

export const openApplication = (context: SceneContext, item: SceneApplicationItem) => {
  const { network, masterType, scene, change } = context;
  const target = { network, fromNimbo: true };
  if (item.needUpdate) return tip('versionLowerTip');
  switch (item.key) {
    case 'LoopSwitch':
      return navigate('LoopSwitch', {
        ...target,
        loqList: item.onlineLoqList,
        checkLoopState: (_isOn, switches) => change((currentScene) => takeLoops(currentScene, switches)),
      });
    case 'flowCtrl':
      return navigate('PageFlowCtrl', {
        ...target,
        initialData: withPolicies(scene, item),
        checkFlowState: (row) => change((currentScene) => takeFlow(currentScene, row)),
        masterType,
        sceneName: scene.sceneName,
        sceneKey: scene.sceneKey,
      });
    case 'DhcpSnooping':
      return navigate('DhcpSnooping', {
        ...target,
        isShowPort: false,
        isNewSwitchSnList: scene.isNewSwitchSnList,
        checkDhcpOpenStatus: (_isOn, switches) => change((currentScene) => takeSnooping(currentScene, switches), true),
      });
    case 'SsidTimeMng':
      return navigate('PageSsidTime', {
        ...target,
        initialData: item,
        wirelessList: scene.wirelessList,
        checkSsidTimeOpenStatus: (isOn, times) => change((currentScene) => takeTimes(currentScene, isOn, times)),
      });
    case 'iptv':
      if (!scene.gateWayInfo) return;
      if (!item.isOpen && !hasPorts(scene)) return tip('haveSwTip');
      return navigate('PageIPTV', {
        ...common(context),
        initialData: opened(scene, item),
        loqDevList: scene.loqDevList,
        gateWayInfo: scene.gateWayInfo,
        vuPortSelected: scene.vuPortSelected,
        vuLinkTlDevPorts: scene.vuLinkTlDevPorts,
        lanPortIdList: scene.lanPortIdList,
        checkIPTVStatus: (row, { loqDevList }) => change((currentScene) => takeIptv(currentScene, row, loqDevList)),
      });
  }
};
