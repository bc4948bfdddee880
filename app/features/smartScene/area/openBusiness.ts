import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { GUEST_WLAN_ID, newItemBeside, unnamedVlan, withOwnRange } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { inSceneTurn, isSceneChanging } from '#/model/scene/config/waitForDevices';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { hasSwitches } from '#/model/scene/smart/getSmartSceneLineNetList';
import { isOnlyGuestNumberFree, mostSsids, whyNoMoreSsids } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { openMap } from './openMap';
import { inUse, type Plan, planKey, readPlan, type Surroundings } from './readPlan';
import type { BusinessParams } from './routes';

export type PlanContext = NetworkTarget & {
  plan: Plan;
  /** Reads the plan again. */
  renew: () => void;
  /** Returns false once the user has chosen another programme on the same page. */
  isOpen?: () => boolean;
};
type WorkType = SceneBusinessItem['workType'];

const NO_SWITCH = { code: -10, msg: '无在线交换机的KOV项目不支持配置基础有线网' };

/** Says that the network has an unknown device, and offers the map on which the user can enter what it is. */
const askAboutUnknownDevice = ({ network, plan, renew }: PlanContext) => {
  const t = I18n.t;
  const { code, msg } = plan.obstacle ?? {};
  const buttonFor = (text: string, onPress?: () => void) => ({
    text,
    onPress: () => {
      const choice = { unSupportCode: code, unSupportMsg: msg, selected: text };
      trackEvent(eventRecords.evClickBaseNetworkPrompt, choice, { network });
      onPress?.();
    },
  });
  ask({
    title: t('NetSceneSmart.unknownDevice'),
    message: t('NetSceneSmart.hasVirualTip'),
    buttons: [
      { ...buttonFor(t('NetInfoDetail.nextTimeSay')), style: 'cancel' },
      buttonFor(t('NetSceneSmart.fixTopo'), () => openMap(network, renew)),
    ],
  });
};

/**
 * Returns whether the user can add or edit a Wi-Fi or a wired network. If not, tells him why: there is an unknown
 * device, or the network has only a router, and wired networks need a switch. Records each attempt for the usage
 * statistics.
 */
export const mayChange = (context: PlanContext, itemType: WorkType, isEdit: boolean): boolean => {
  const { network, plan } = context;
  const { code = 0, msg = '' } = plan.obstacle ?? {};
  const record = (unSupportCode: number, unSupportMsg: string) =>
    trackEvent(eventRecords.evClickBaseNetwork, { itemType, isEdit, unSupportCode, unSupportMsg }, { network });
  if (code === sceneObstacles.unknownDevice) {
    askAboutUnknownDevice(context);
    record(code, msg);
    return false;
  }
  const isRouter = !!network.gwLayerDevices?.[0]?.productClass?.includes('KOV');
  if (itemType === 'lineNet' && isRouter && !hasSwitches(network)) {
    toast.showCenterTips(I18n.t('NetSceneSmart.oneKovDisable'));
    record(NO_SWITCH.code, NO_SWITCH.msg);
    return false;
  }
  record(code, msg || 'support');
  return true;
};

/** Opens the editor for a Wi-Fi or a wired network. `isEdit`: the network has it already. */
const openEditor = (context: PlanContext, initState: SceneBusinessItem, isEdit: boolean) => {
  const { network, fromNimbo, plan, renew } = context;
  const params: BusinessParams = {
    network,
    fromNimbo,
    isEdit,
    initState,
    allItemList: inUse([...plan.wirelessList, ...plan.lineNetList]),
    networkVlanDhcpList: plan.vlans,
    wanVlanList: plan.wanVlanList,
    canSetDhcpPostion: plan.canSetDhcpPostion,
    startTime: Date.now(),
    getFinalState: renew,
  };
  if (initState.workType === 'lineNet') return navigate('SmartSceneLineNetConfig', params);
  // Guests aren't let into the default VLAN, where the user's own devices are.
  navigate('SmartSceneWirelessConfig', { ...params, canSetVlan1: initState.wireCfg.wlanId !== GUEST_WLAN_ID });
};

/**
 * Returns a new Wi-Fi or wired network for the user to edit, with a free VLAN and free addresses. Wi-Fis are numbered,
 * and one number is reserved for guests: if no other is free, the new Wi-Fi is for guests.
 */
export const newBusiness = (
  network: NetworkRecord,
  surroundings: Surroundings,
  workType: WorkType,
): SceneBusinessItem => {
  const item: SceneBusinessItem = {
    ...newItemBeside(workType, surroundings),
    dhcpPosition: 'GW',
    dhcpPoolSn: gatewaySnOf(network),
  };
  if (workType === 'lineNet') return { ...item, workName: unnamedVlan('lineNet', item.vlan) };
  const ssidName = I18n.t('pageSceneConfig.customWifi', { keyIdEn: item.keyId });
  const takenNumbers = inUse(surroundings.wirelessList).map(({ wireCfg }) => Number(wireCfg.wlanId));
  const isForGuests = isOnlyGuestNumberFree(takenNumbers, mostSsids(network));
  const wireCfg = { ssidName, ssidPassword: settings.newWifiPassword, ...(isForGuests && { wlanId: GUEST_WLAN_ID }) };
  return { ...item, workName: ssidName, wireCfg };
};

/**
 * Reads the latest plan, because the page may still show the one before a change. If the user is still saving a change,
 * waits for it: otherwise the next form would take it for somebody else's. Returns undefined if that fails,
 * which the user is told, or if he has opened another screen or programme meanwhile.
 */
const readLatestPlan = async (context: PlanContext): Promise<PlanContext | undefined> => {
  const { network } = context;
  const isOnScreen = rememberScreen();
  const isHere = () => isOnScreen() && context.isOpen?.() !== false;
  try {
    const queryKey = planKey(network);
    const read = () => readPlan(network);
    const plan = isSceneChanging(network)
      ? await inSceneTurn(network, read)
      : await queryClient.fetchQuery({ queryKey, queryFn: read, staleTime: Infinity });
    return isHere() ? { ...context, plan } : undefined;
  } catch {
    if (isHere()) toast.showCenterTips(I18n.t('NetSceneSmart.getConfigFailed'));
    return undefined;
  }
};

/** Finds a business in the plan: a Wi-Fi by its number, a wired network by its VLAN. */
const findIn = ({ wirelessList, lineNetList }: Plan, { workType, wireCfg, vlan }: SceneBusinessItem) =>
  workType === 'wireless'
    ? inUse(wirelessList).find((business) => business.wireCfg.wlanId === wireCfg.wlanId)
    : inUse(lineNetList).find((business) => business.vlan === vlan);

/** Opens the editor for a Wi-Fi or wired network, as the cloud has it now. */
export const editBusiness = async (context: PlanContext, shownBusiness: SceneBusinessItem): Promise<void> => {
  const latestContext = await readLatestPlan(context);
  if (!latestContext || !mayChange(latestContext, shownBusiness.workType, true)) return;
  const item = findIn(latestContext.plan, shownBusiness) ?? shownBusiness;
  if (item.needUpdate) return toast.showCenterTips(I18n.t('pageSceneConfig.versionLowerTip'), 2000);
  openEditor(latestContext, withOwnRange(item, latestContext.plan), true);
};

/** Opens the editor for a new Wi-Fi or wired network. `neighbour`: an existing one whose VLAN it shares. */
export const addBusiness = async (
  context: PlanContext,
  workType: WorkType,
  neighbour?: SceneBusinessItem,
): Promise<void> => {
  const latestContext = await readLatestPlan(context);
  if (!latestContext || !mayChange(latestContext, workType, false)) return;
  const { network, plan } = latestContext;
  const fullReason = workType === 'wireless' && whyNoMoreSsids(network, inUse(plan.wirelessList).length);
  if (fullReason) return toast.showCenterTips(fullReason, 2000);
  const item = newBusiness(network, plan, workType);
  const { vlan, ipRange, dhcpPosition, dhcpPoolSn } = neighbour ?? item;
  openEditor(latestContext, { ...item, vlan, ipRange, dhcpPosition, dhcpPoolSn }, false);
};
