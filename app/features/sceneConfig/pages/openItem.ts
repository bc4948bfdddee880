import { askToConfirm } from '#/components/overlay/askToConfirm';
import { tell } from '#/components/overlay/tell';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { GUEST_WLAN_ID, newItemBeside, unnamedVlan, withOwnRange } from '#/model/scene/config/initNewItem';
import { activeItemsOf } from '#/model/scene/config/SceneChange';
import type { SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { freeNumbers, MOST_PLANNED_SSIDS } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  putFlowControl,
  putLoopGuards,
  putSnooping,
  putTelevision,
  putWifi,
  putWifiTimes,
  putWiredNetwork,
  removeItem,
  withPolicies,
} from './edits';
import { oldBusinessOf, type SceneState } from './sceneState';

export type SceneContext = {
  network: NetworkRecord;
  masterType: NetworkType;
  /** The network has a scene already. */
  hasScene: boolean;
  scene: SceneState;
  change: (edit: (scene: SceneState) => SceneState, isWritten?: boolean) => void;
  hasTopo?: boolean;
  /** Whether to explain wired networks, which happens once for a new network. */
  wiredHelp: { isDue: boolean };
};

const words = (key: string, params?: object) => I18n.t(`pageSceneConfig.${key}`, params);
const showTip = (key: string) => toast.showCenterTips(words(key), 2000);

/**
 * Returns the number for a new Wi-Fi, or undefined if none is free. Those of deleted Wi-Fis stay taken until the scene
 * is applied, because devices would give a new one the old settings.
 */
export const freeWlanId = ({ wirelessList, before }: SceneState): number | undefined => {
  const takenNumbers = [...wirelessList, ...before.wirelessList].map(({ wireCfg }) => Number(wireCfg.wlanId));
  return freeNumbers(takenNumbers, MOST_PLANNED_SSIDS)[0];
};

/** Returns the parameters that all editors need. */
const editorParamsOf = ({ network, scene }: SceneContext) => ({
  network,
  fromNimbo: true,
  allItemList: activeItemsOf([...scene.wirelessList, ...scene.lineNetList]),
  networkVlanDhcpList: scene.networkVlanDhcpList,
  wanVlanList: scene.wanVlanList,
  canSetDhcpPostion: scene.canSetDhcpPostion,
});

const deletionQuestionFor = ({ workType, wireCfg }: SceneBusinessItem) =>
  workType === 'wireless'
    ? sentences(I18n.t('netInfo.deleteWifi', { name: wireCfg.ssidName }), I18n.t('netInfo.deleteWifiTip'))
    : words('confirmDelete');

const isGuestWifi = ({ wireCfg }: SceneBusinessItem) => Number(wireCfg.wlanId) === GUEST_WLAN_ID;

/**
 * Tells whether the user may delete an item. Devices always keep a Wi-Fi, and one besides the guests' has to stay, too.
 */
const mayDelete = ({ wirelessList, before }: SceneState, item: SceneBusinessItem) => {
  const oldWifis = activeItemsOf(before.wirelessList);
  if (item.workType !== 'wireless' || !oldWifis.length) return true;
  const remainingWifis = activeItemsOf(wirelessList).filter(({ keyId }) => keyId !== item.keyId);
  if (isGuestWifi(item) || oldWifis.every(isGuestWifi)) return remainingWifis.length > 0;
  return remainingWifis.some((wifi) => !isGuestWifi(wifi));
};

/** Returns what the editor's button "Delete" does: it asks, removes the item from the scene, and closes the editor. */
export const deleteHandlerFor =
  ({ scene, change }: Pick<SceneContext, 'scene' | 'change'>, item: SceneBusinessItem) =>
  (editor: { goBack: () => void }) => {
    if (!mayDelete(scene, item)) return tell('common.notice', I18n.t('netInfo.deleteAllNetTip'));
    askToConfirm(deletionQuestionFor(item), () => {
      change((currentScene) => removeItem(currentScene, item));
      editor.goBack();
    });
  };

/**
 * Returns the networks that a new one must not overlap. Deleted ones count, too: a new one would be mistaken for them.
 */
const existingNetworksOf = (scene: SceneState) => ({
  ...scene,
  wirelessList: [...scene.wirelessList, ...scene.before.wirelessList],
  lineNetList: [...scene.lineNetList, ...scene.before.lineNetList],
  vlans: scene.networkVlanDhcpList,
});

/** Opens the editor for a Wi-Fi. `isEdit`: the scene has it already. */
const openWireless = (context: SceneContext, item: SceneBusinessItem, isEdit: boolean) => {
  const before = oldBusinessOf(context.scene, item);
  navigate('PageSceneWirelessItem', {
    ...editorParamsOf(context),
    initState: withOwnRange(item, existingNetworksOf(context.scene), before),
    before,
    isEdit,
    // In a new network, guests need a VLAN of their own.
    canSetVlan1: context.hasScene || Number(item.wireCfg.wlanId) !== GUEST_WLAN_ID,
    getFinalState: (nextBusiness) => context.change((scene) => putWifi(scene, nextBusiness)),
    ...(isEdit && { onPressDelete: deleteHandlerFor(context, item) }),
  });
};

/** Tells whether wired networks can have ports. A command-line router offers none. */
const hasPorts = ({ loqDevList, gateWayInfo }: SceneState) =>
  loqDevList.length > 0 || gateWayInfo?.productType !== 'GATEWAY';

/**
 * Opens the editor for a wired network, or says that the network has no ports for one. What the user saves there is
 * listed on the page, and applied with all other settings. `isEdit`: the page lists it already.
 */
const openWired = (context: SceneContext, item: SceneBusinessItem, isEdit: boolean) => {
  const { scene, hasTopo, change, wiredHelp } = context;
  if (!hasPorts(scene)) return showTip('haveSwTip');
  navigate('PageSceneLineNetItem', {
    ...editorParamsOf(context),
    initState: item,
    before: oldBusinessOf(scene, item),
    isEdit,
    isFirstEnter: wiredHelp.isDue,
    hasTopoSuccess: hasTopo,
    loqDevList: scene.loqDevList,
    gwDevList: scene.gateWayInfo ? [scene.gateWayInfo] : [],
    vuPortSelected: scene.vuPortSelected,
    vuLinkTlDevPorts: scene.vuLinkTlDevPorts,
    lanPortIdList: scene.lanPortIdList,
    getFinalState: (nextBusiness, ports) =>
      change((currentScene) => putWiredNetwork(currentScene, nextBusiness, ports)),
    ...(isEdit && { onPressDelete: deleteHandlerFor(context, item) }),
  });
  wiredHelp.isDue = false;
};

export const openItem = (context: SceneContext, item: SceneBusinessItem) => {
  if (item.needUpdate) return showTip('versionLowerTip');
  if (item.workType === 'wireless') openWireless(context, item, true);
  else openWired(context, item, true);
};

export const newWireless = (scene: SceneState): SceneBusinessItem => {
  const item = newItemBeside('wireless', existingNetworksOf(scene));
  const ssidName = words('customWifi', { keyIdEn: item.keyId });
  const wireCfg = { wlanId: freeWlanId(scene), ssidName, ssidPassword: settings.newWifiPassword };
  return { ...item, workName: unnamedVlan('wireless', item.vlan), wireCfg };
};

export const newWired = (scene: SceneState): SceneBusinessItem => {
  const item = newItemBeside('lineNet', existingNetworksOf(scene));
  return { ...item, workName: unnamedVlan('lineNet', item.vlan) };
};

/** Opens the editor for a new Wi-Fi or wired network. The scene gets it only when the user saves it there. */
export const addItem = (context: SceneContext, workType: SceneBusinessItem['workType']) => {
  if (workType === 'lineNet') return openWired(context, newWired(context.scene), false);
  if (!freeWlanId(context.scene)) return tell('common.notice', words('noNumberFree'));
  openWireless(context, newWireless(context.scene), false);
};

/**
 * Opens the page for an application, such as television or flow control. What the user sets there is applied later,
 * with all other settings.
 */
export const openApplication = (context: SceneContext, item: SceneApplicationItem) => {
  const { network, masterType, scene, change } = context;
  const target = { network, fromNimbo: true };
  if (item.needUpdate) return showTip('versionLowerTip');
  switch (item.key) {
    case 'LoopSwitch':
      return navigate('LoopSwitch', {
        ...target,
        loqList: item.onlineLoqList,
        checkLoopState: (_isOn, switches) => change((currentScene) => putLoopGuards(currentScene, switches)),
      });
    case 'flowCtrl':
      return navigate('PageFlowCtrl', {
        ...target,
        initialData: withPolicies(scene, item),
        checkFlowState: (flowControl) => change((currentScene) => putFlowControl(currentScene, flowControl)),
        masterType,
        sceneName: scene.sceneName,
        sceneKey: scene.sceneKey,
      });
    case 'DhcpSnooping':
      return navigate('DhcpSnooping', {
        ...target,
        isShowPort: false,
        isNewSwitchSnList: scene.isNewSwitchSnList,
        checkDhcpOpenStatus: (_isOn, switches) => {
          // That page sends each change to the switches itself.
          const isWritten = true;
          change((currentScene) => putSnooping(currentScene, switches), isWritten);
        },
      });
    case 'SsidTimeMng':
      return navigate('PageSsidTime', {
        ...target,
        initialData: item,
        wirelessList: scene.wirelessList,
        checkSsidTimeOpenStatus: (isOn, times) => change((currentScene) => putWifiTimes(currentScene, isOn, times)),
      });
    case 'iptv':
      if (!scene.gateWayInfo) return;
      if (!item.isOpen && !hasPorts(scene)) return showTip('haveSwTip');
      return navigate('PageIPTV', {
        ...editorParamsOf(context),
        initialData: item,
        loqDevList: scene.loqDevList,
        gateWayInfo: scene.gateWayInfo,
        vuPortSelected: scene.vuPortSelected,
        vuLinkTlDevPorts: scene.vuLinkTlDevPorts,
        lanPortIdList: scene.lanPortIdList,
        checkIPTVStatus: (television, { loqDevList }) =>
          change((currentScene) => putTelevision(currentScene, television, loqDevList)),
      });
  }
};
