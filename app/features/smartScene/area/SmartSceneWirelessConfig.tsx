import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { BoundOnlyNotice } from '#/components/network/BoundOnlyNotice';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { NewAccessNotices } from '#/components/network/NewAccessNotices';
import { askBefore } from '#/components/overlay/askBefore';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { LimitBlock, limitQuestionFor, MovedNotice, SpeedLimitBlock, WifiFields } from '#/features/sceneConfig';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { GUEST_WLAN_ID, nameOfBusiness } from '#/model/scene/config/initNewItem';
import type { FlowCfg, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultWirelessStartId, udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { readWanVlans, wanQuestionFor } from '#/model/scene/readWanVlans';
import { followChange } from './followChange';
import { planKey } from './readPlan';
import type { BusinessParams } from './routes';
import { type Draft, faultOf, hasSent, removeWifi, saveWifi } from './saveWifi';
import { usePoolOffer } from './usePoolOffer';
import { VlanIpRangeInput } from './VlanIpRangeInput';

const GUARANTEE = 'per_ip';

type FlowProps = { flowCfg: FlowCfg; onChange: (change: Pick<SceneBusinessItem, 'flowCfg'>) => void };

/** Sets the speed that each device on the Wi-Fi is guaranteed. */
const GuaranteeBlock = ({ flowCfg, onChange }: FlowProps) => (
  <SpeedLimitBlock
    openModalType="protectFlow"
    initState={{
      title: I18n.t('NetSceneSmart.vipFlowTitle'),
      open: flowCfg.isLimit,
      downSpeed: flowCfg.downRateG,
      upSpeed: flowCfg.upRateG,
    }}
    onStateChange={({ open, downSpeed, upSpeed }) => {
      const rates = { downRateG: downSpeed, upRateG: upSpeed, downRate: '', upRate: '' };
      onChange({ flowCfg: { ...flowCfg, isLimit: open, mode: GUARANTEE, ...rates } });
    }}
  />
);

/** Returns the names of the networks that guests would share a VLAN with. Empty if there are none, or no guests. */
const networksWithGuests = (wifi: SceneBusinessItem, allBusinesses: SceneBusinessItem[]): string[] => {
  const neighbours = allBusinesses.filter((business) => business.key !== wifi.key && business.vlan === wifi.vlan);
  const inVlan = [wifi, ...neighbours];
  const withoutGuests = inVlan.filter(({ wireCfg }) => wireCfg.wlanId !== GUEST_WLAN_ID);
  const hasGuests = withoutGuests.length < inVlan.length;
  return hasGuests ? withoutGuests.map(nameOfBusiness) : [];
};

/** Tells whether saving the guests' Wi-Fi keeps its clients out of the other networks, which they can reach so far. */
const blocksGuests = ({ isEdit, initState }: BusinessParams, { wireCfg, vlan }: SceneBusinessItem) =>
  isEdit && wireCfg.wlanId === GUEST_WLAN_ID && initState.canGotoOtherLan && vlan !== '1';

type NoticesProps = { params: BusinessParams; item: SceneBusinessItem; isReadOnly: boolean };

/**
 * Says what saving a Wi-Fi with this VLAN and these addresses means for its clients, for guests, and for other
 * networks.
 */
function VlanNotices({ params, item, isReadOnly }: NoticesProps) {
  const t = I18n.t;
  const { network, isEdit, initState, allItemList } = params;
  const { vlan, wireCfg, ipRange } = item;
  const isNewInVlan = !isEdit || vlan !== initState.vlan;
  const hasNewAddresses = isNewInVlan || ipRange.ipaddr !== initState.ipRange.ipaddr;
  const joinedByGuests = isNewInVlan && vlan !== '1' ? networksWithGuests(item, allItemList) : [];
  return (
    <>
      {hasNewAddresses ? <BoundOnlyNotice network={network} /> : null}
      <MovedNotice before={isEdit ? initState : undefined} item={item} />
      {blocksGuests(params, item) ? (
        <Notice text={t(isReadOnly ? 'sceneApply.guestsReachOthers' : 'NetSceneSmart.guestsLetIn')} />
      ) : null}
      {wireCfg.wlanId === GUEST_WLAN_ID && vlan === '1' ? <Notice text={t('NetSceneSmart.guestsInOwn')} /> : null}
      {joinedByGuests.length ? (
        <Notice text={t('NetSceneSmart.guestsJoin', { vlan, names: listed(joinedByGuests) })} />
      ) : null}
    </>
  );
}

/**
 * Lets the user add, edit or delete a Wi-Fi: its name, password, VLAN, addresses and speed. Warns about what the change
 * means for others. Once it is saved, a page shows how the devices apply it.
 */
export default function SmartSceneWirelessConfig({ route }: ScreenProps<'SmartSceneWirelessConfig'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, isEdit, initState, allItemList, canSetVlan1 = false, canSetDhcpPostion } = params;
  const [item, setItem] = useState<SceneBusinessItem>(() => ({ ...structuredClone(initState), isOpen: true }));
  /** The last saved values, as JSON. */
  const savedItem = useRef(JSON.stringify(item));
  const change = (fields: Partial<SceneBusinessItem>) => setItem((current) => ({ ...current, ...fields }));
  const [wanVlanList, setWanVlans] = useState(params.wanVlanList);
  useEffect(() => {
    if (!params.wanVlanList) void readWanVlans(network).then(setWanVlans);
  }, [params.wanVlanList, network]);

  const { wireCfg, flowCfg, vlan } = item;
  const { wlanId } = wireCfg;
  const isGuest = wlanId === GUEST_WLAN_ID;
  // A Wi-Fi that the user adds is for guests if the network has no other number left. The usual one for guests has a
  // lower `keyId`.
  const isOnlyForGuests = isGuest && !isEdit && item.keyId >= udfineItemStartId;
  // Guests are never guaranteed a speed. For others, a limit can't become a guarantee until it is switched off and saved.
  const [hasLimit] = useState(isGuest || (flowCfg.isLimit && flowCfg.mode !== GUARANTEE));
  /** What the form has sent so far. After a failure, the next try continues there. */
  const draft = useRef<Draft>({});
  const rules = { wanVlanList, canSetVlan1 };
  // Asks whether to take over the addresses of a VLAN that exists already.
  const poolOffer = usePoolOffer(params, item, change);

  const showProgress = (startSetTime: number) => followChange(params, startSetTime);
  // Each form has its own name, because another one may be opened while this one is saving.
  const name = route.key;
  const write = async () => {
    const startedAt = await saveWifi(params, item, rules, draft.current);
    savedItem.current = JSON.stringify(item);
    // The Wi-Fi is in use now, also if the user has left this page.
    params.loadData?.();
    return startedAt;
  };
  const save = useWrite(write, planKey(network), showProgress, { name });
  const remove = useWrite(() => removeWifi(params, draft.current), planKey(network), showProgress, { name });
  const isBusy = save.isBusy || remove.isBusy;

  const pressSave = () => {
    if (poolOffer.isAsking() || poolOffer.offer(vlan)) return;
    trackEvent(eventRecords.evClickSaveSmartSceneWireItem, { isEdit, wlanId }, { network });
    const fault = faultOf(item, params.networkVlanDhcpList, allItemList, rules);
    if (fault) return toast.showCenterTips(fault, 2000);
    const before = isEdit ? initState : undefined;
    const risks = [limitQuestionFor(item, before, allItemList), wanQuestionFor(wanVlanList, vlan, before?.vlan)];
    askToSave(risks.filter(Boolean).join('\n'), save.run);
  };
  const pressDelete = () => {
    trackEvent(eventRecords.evClickDelSmartSceneWireItem, { wlanId }, { network });
    askBefore(
      { title: t('netInfo.deleteWifi', { name: initState.wireCfg.ssidName }), message: t('netInfo.deleteWifiTip') },
      () => remove.run(),
    );
  };
  // Without an edit, saving can still keep guests out of the other networks, or finish an earlier try.
  const hasNothingToSave =
    JSON.stringify(item) === JSON.stringify(initState) && !blocksGuests(params, item) && !hasSent(draft.current);
  const isMainWifi = item.keyId <= defaultWirelessStartId;
  const lookOnly = lookOnlyNote(network);
  const canDelete = isEdit && !isMainWifi && !lookOnly;
  useHeader({
    title: t(isGuest ? 'netInfo.guestWifi' : `pageSceneWirelessItem.${isEdit ? 'edit' : 'add'}WirelessNet`),
    subtitle: network.networkName,
    onBack: useWayBack(
      route,
      !isBusy && (isHalfMade(draft.current) ? 'halfMade' : JSON.stringify(item) !== savedItem.current),
    ),
    right: canDelete && { label: t('common.delete'), icon: 'shanchu', onPress: pressDelete, disabled: isBusy },
  });
  const { ssidName, ssidPassword } = initState.wireCfg;
  const isRenamed = wireCfg.ssidName !== ssidName;
  const hasNewAccess = isEdit && (isRenamed || wireCfg.ssidPassword !== ssidPassword);
  const SpeedBlock = hasLimit ? LimitBlock : GuaranteeBlock;
  const speedBlock = flowCfg.enable ? <SpeedBlock flowCfg={flowCfg} onChange={change} /> : null;
  return (
    <Screen
      isLocked={isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <View style={styles.foot}>
            <Text style={type.note}>{t(isEdit ? 'netInfo.homeEffect' : 'EditNetInfo.effectNew')}</Text>
            <Button type="primary" loading={isBusy} disabled={isEdit && hasNothingToSave} onPress={pressSave}>
              {t('common.save')}
            </Button>
          </View>
        )
      }
    >
      {isOnlyForGuests ? <Notice text={t('wifi.onlyGuestsLeft')} /> : null}
      <Card>
        <WifiFields
          required
          showsPassword={!isEdit}
          wifi={wireCfg}
          onChange={(wifi) =>
            change({ wireCfg: wifi, ...(wifi.ssidName !== wireCfg.ssidName && { workName: wifi.ssidName }) })
          }
        />
      </Card>
      <VlanIpRangeInput
        value={item}
        onChange={change}
        onEndEditingVlan={poolOffer.offer}
        canSetVlan1={canSetVlan1}
        canSetDhcpPosition={canSetDhcpPostion && !isGuest}
      />
      {vlan === '1' && isServedFromOutside(params.networkVlanDhcpList) ? (
        <Notice text={t('NetSceneSmart.noAddressesToLimit')} />
      ) : (
        speedBlock
      )}
      {hasNewAccess ? <NewAccessNotices {...{ network, wlanId, isRenamed }} fromNimbo /> : null}
      <VlanNotices params={params} item={item} isReadOnly={!!lookOnly} />
    </Screen>
  );
}

/** Tells whether a device outside the project gives out the default network's addresses. */
const isServedFromOutside = (vlans: BusinessParams['networkVlanDhcpList']) => {
  const defaultVlans = vlans.filter(({ vlanId }) => isDefaultVlan(Number(vlanId)));
  const hasPool = defaultVlans.some(({ gwDhcpIpStart, swDhcpIpStart }) => !!gwDhcpIpStart || !!swDhcpIpStart);
  return defaultVlans.length > 0 && !hasPool;
};

const styles = StyleSheet.create({ foot: { gap: space.m } });
