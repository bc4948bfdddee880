import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { currentNav, innermostRoute, navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { GUEST_WLAN_ID, newItemBeside, withOwnRange } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { hasSwitches } from '#/model/scene/smart/getSmartSceneLineNetList';
import { whyNoMoreSsids } from '#/model/settings/setWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { openMap } from './openMap';
import { inUse, type Plan, planKey, readPlan, type Surroundings } from './readPlan';
import type { BusinessParams } from './routes';

export type PlanContext = NetworkTarget & { plan: Plan; renew: () => void };
type Kind = SceneBusinessItem['workType'];

const NO_SWITCH = { code: -10, msg: '无在线交换机的KOV项目不支持配置基础有线网' };

/** Tells whether businesses can be changed. If not, the user reads why. */
export const mayChange = ({ network, plan, renew }: PlanContext, itemType: Kind, isEdit: boolean): boolean => {
  const t = I18n.t;
  const { code = 0, msg = '' } = plan.obstacle ?? {};
  const note = (unSupportCode: number, unSupportMsg: string) =>
    trackEvent(eventRecords.evClickBaseNetwork, { itemType, isEdit, unSupportCode, unSupportMsg }, { network });
  if (code === sceneObstacles.unknownDevice) {
    const answer = (text: string, onPress?: () => void) => ({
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
        { ...answer(t('NetInfoDetail.nextTimeSay')), style: 'cancel' },
        answer(t('NetSceneSmart.fixTopo'), () => openMap(network, renew)),
      ],
    });
    note(code, msg);
    return false;
  }
  const isRouter = !!network.gwLayerDevices?.[0]?.productClass?.includes('KOV');
  if (itemType === 'lineNet' && isRouter && !hasSwitches(network)) {
    toast.showCenterTips(t('NetSceneSmart.oneKovDisable'));
    note(NO_SWITCH.code, NO_SWITCH.msg);
    return false;
  }
  note(code, msg || 'support');
  return true;
};

const open = ({ network, fromNimbo, plan, renew }: PlanContext, initState: SceneBusinessItem, isEdit: boolean) => {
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
  navigate('SmartSceneWirelessConfig', { ...params, canSetVlan1: initState.wireCfg.wlanId !== GUEST_WLAN_ID });
};

/** Returns a new business with a free VLAN and free addresses. */
export const newBusiness = (network: NetworkRecord, around: Surroundings, workType: Kind): SceneBusinessItem => {
  const item: SceneBusinessItem = {
    ...newItemBeside(workType, around),
    dhcpPosition: 'GW',
    dhcpPoolSn: gatewaySnOf(network),
  };
  if (workType === 'lineNet') {
    return { ...item, workName: I18n.t('pageSceneConfig.unnamedWiredNet', { vlanEn: item.vlan }) };
  }
  const ssidName = I18n.t('pageSceneConfig.customWifi', { keyIdEn: item.keyId });
  return { ...item, workName: ssidName, wireCfg: { ssidName, ssidPassword: settings.newWifiPassword } };
};

/**
 * Reads the latest plan, because the page may still show the one before a change. Returns undefined if that fails, or if the user
 * has opened another screen meanwhile.
 */
const withLatestPlan = async (context: PlanContext): Promise<PlanContext | undefined> => {
  const { network } = context;
  const place = () => innermostRoute(currentNav())?.key;
  const screenAtPress = place();
  try {
    const queryKey = planKey(network);
    const plan = await queryClient.fetchQuery({ queryKey, queryFn: () => readPlan(network), staleTime: Infinity });
    return place() === screenAtPress ? { ...context, plan } : undefined;
  } catch {
    toast.showCenterTips(I18n.t('NetSceneSmart.getConfigFailed'));
    return undefined;
  }
};

/** Finds a business in the plan: a Wi-Fi by its number, a wired network by its VLAN. */
const findIn = ({ wirelessList, lineNetList }: Plan, { workType, wireCfg, vlan }: SceneBusinessItem) =>
  workType === 'wireless'
    ? inUse(wirelessList).find((business) => business.wireCfg.wlanId === wireCfg.wlanId)
    : inUse(lineNetList).find((business) => business.vlan === vlan);

export const editBusiness = async (given: PlanContext, shownBusiness: SceneBusinessItem): Promise<void> => {
  const context = await withLatestPlan(given);
  if (!context || !mayChange(context, shownBusiness.workType, true)) return;
  const item = findIn(context.plan, shownBusiness) ?? shownBusiness;
  if (item.needUpdate) return toast.showCenterTips(I18n.t('pageSceneConfig.versionLowerTip'), 2000);
  open(context, withOwnRange(item, context.plan), true);
};

/** `neighbour`: a business whose VLAN the new one shares. */
export const addBusiness = async (given: PlanContext, workType: Kind, neighbour?: SceneBusinessItem): Promise<void> => {
  const context = await withLatestPlan(given);
  if (!context || !mayChange(context, workType, false)) return;
  const full = workType === 'wireless' && whyNoMoreSsids(context.network, inUse(context.plan.wirelessList).length);
  if (full) return toast.showCenterTips(full, 2000);
  const item = newBusiness(context.network, context.plan, workType);
  const { vlan, ipRange, dhcpPosition, dhcpPoolSn } = neighbour ?? item;
  open(context, { ...item, vlan, ipRange, dhcpPosition, dhcpPoolSn }, false);
};
