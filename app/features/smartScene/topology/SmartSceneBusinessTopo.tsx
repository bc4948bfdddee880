import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { askBefore } from '#/components/overlay/askBefore';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { OptionList } from '#/components/overlay/OptionList';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { TopologyPage } from '#/components/web/TopologyPage';
import { isHalfMade } from '#/core/changes/runStepsAndReport';
import { useUnlessEdited } from '#/core/changes/useUnlessEdited';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { push, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { getVlanBusinessList } from '#/model/scene/smart/getVlanBusinessList';
import { mostSsids } from '#/model/settings/ssidNumbers';
import { mayWrite } from '#/model/share/isShared';
import { addBusiness, editBusiness, mayChange, type PlanContext } from '../area/openBusiness';
import type { Pool } from '../area/PoolFields';
import { inUse, planKey, readPlan, whyFull } from '../area/readPlan';
import { BusinessTabs } from './BusinessTabs';
import { BusinessView } from './BusinessView';
import { detailKey, mapKey } from './businessMap';
import {
  businessesInVlan,
  deleteVlanBusinesses,
  isHalfRemoved,
  type PoolDraft,
  type Removal,
  savePool,
} from './changeBusiness';
import { PoolSheet } from './PoolSheet';

type Sheet = 'add' | 'more' | 'pool';

/** Shows each VLAN of a network on the cloud's map, and lets the user change it. */
export default function SmartSceneBusinessTopo({ route }: ScreenProps<'SmartSceneBusinessTopo'>) {
  const t = I18n.t;
  const { network, initVlan } = route.params;
  /** The chosen VLAN. Null for the map of devices. */
  const [chosenVlan, setChosenVlan] = useState<number | null | undefined>(initVlan ? Number(initVlan) : undefined);
  const [sheet, setSheet] = useState<Sheet>();
  const [failedRemovals, setFailedRemovals] = useState(0);
  const [editedPool, setEditedPool] = useState<Pool>();
  const [draft, setDraft] = useState<PoolDraft>({});
  const query = useRead(mapKey(network), () => getVlanBusinessList(network));
  const { data: plan } = useRead(planKey(network), () => readPlan(network));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => trackEvent(eventRecords.evInitBusinessMap, {}, { network }), []);

  const businesses = query.data?.businessList ?? [];
  const vlans = businesses.map(({ vlanId }) => Number(vlanId));
  // The chosen VLAN may have been deleted.
  const existingVlan = vlans.find((vlanId) => vlanId === chosenVlan) ?? vlans[0];
  const vlan = chosenVlan === null ? undefined : existingVlan;
  const vlanBusinesses = plan && vlan ? businessesInVlan(plan, vlan) : [];
  const [business] = vlanBusinesses;

  const renew = () => {
    for (const queryKey of [planKey(network), mapKey(network)]) void queryClient.invalidateQueries({ queryKey });
  };
  const follow = (startSetTime: number) => {
    setSheet(undefined);
    push('SmartSceneSetProcess', {
      network,
      fromNimbo: true,
      startSetTime,
      allDeviceList: [],
      isFirstEnter: false,
      updateData: renew,
    });
  };
  const writeName = `business ${network.lnid} ${vlan}`;
  // A failed removal can be continued, even if the plan no longer has the VLAN.
  const removals = useRef(new Map<number | undefined, Removal>()).current;
  const removal = removals.get(vlan) ?? {};
  removals.set(vlan, removal);
  const deleteVlan = () =>
    deleteVlanBusinesses(network, Number(vlan), vlanBusinesses, removal).catch((error) => {
      // Some of its businesses may be deleted, so the map has to be loaded again.
      setFailedRemovals((count) => count + 1);
      void queryClient.invalidateQueries({ queryKey: detailKey(network, Number(vlan)) });
      throw error;
    });
  const remove = useWrite(deleteVlan, planKey(network), follow, { name: writeName });
  const save = useWrite(
    (item: SceneBusinessItem, pool: Pool) => savePool(network, item, pool, draft),
    planKey(network),
    useUnlessEdited(follow, editedPool),
    { name: writeName },
  );

  /** Returns a function that does something with the plan, once the plan has been read. */
  const withPlan = (act: (context: PlanContext) => void) => () => {
    if (plan) act({ network, fromNimbo: true, plan, renew });
  };
  /** Returns a function that does something only if the user may change the network. Otherwise he reads why not. */
  const ifAllowed = (act: (context: PlanContext) => void) =>
    withPlan((context) => {
      if (mayWrite(network) === false) return toast.showCenterTips(t('projectV2.onlyReadSharedProject'), 2000);
      const mayAdd = context.plan.canAdd || context.plan.obstacle?.code === sceneObstacles.unknownDevice;
      if (mayAdd) act(context);
      else toast.showCenterTips(t('pageSceneConfig.cannotTip1'), 2000);
    });
  const askToAdd = ifAllowed((context) => {
    // Without room for a wired network, there is none for a Wi-Fi either.
    const fullReason = whyFull(network, context.plan, 'lineNet');
    if (fullReason) return toast.showCenterTips(fullReason, 2000);
    setSheet('add');
  });
  const addSsid = ifAllowed((context) => void addBusiness(context, 'wireless', business));
  const openSsid = (ssid: string) =>
    withPlan((context) => {
      const wifi = vlanBusinesses.find(({ wireCfg, workType }) => workType === 'wireless' && wireCfg.ssidName === ssid);
      if (wifi) void editBusiness(context, wifi);
    })();
  const askToDelete = () => {
    trackEvent(eventRecords.evClickDeleteBusi, { hasConfirm: false }, { network });
    askBefore(
      { title: t('netInfo.deleteWifi', { name: `VLAN ${vlan}` }), message: t('SmartSceneBusinessTopo.deleteText') },
      () => remove.run(),
    );
  };
  const choose = (vlanId?: number) => {
    if (vlanId) trackEvent(eventRecords.evClickBusiTopoTab, { vlanId }, { network });
    setChosenVlan(vlanId ?? null);
  };

  const isBusy = remove.isBusy || save.isBusy;
  const hasUnfinishedChange = isHalfMade(draft) || [...removals.values()].some(isHalfRemoved);
  const isVlanHalfRemoved = isHalfRemoved(removal);
  useHeader({
    title: t('NetInfoDetail.businessTopo'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !isBusy && hasUnfinishedChange && 'halfMade'),
    right: (isVlanHalfRemoved || business) &&
      !isDefaultVlan(vlan) && {
        label: t('components.more'),
        icon: 'hengdian',
        onPress: isVlanHalfRemoved
          ? askToDelete
          : ifAllowed((context) => !!business && mayChange(context, business.workType, true) && setSheet('more')),
        disabled: isBusy,
      },
  });
  const add = (workType: SceneBusinessItem['workType']) => withPlan((context) => void addBusiness(context, workType));
  const hasRoomForSsid = !!plan && inUse(plan.wirelessList).length < mostSsids(network);
  return (
    <Screen
      scroll={false}
      style={!query.data?.businessList.length && styles.message}
      top={
        businesses.length ? (
          <BusinessTabs businesses={businesses} vlan={vlan} onChange={choose} onAdd={plan && askToAdd} />
        ) : undefined
      }
    >
      <Reading
        query={query}
        failure={t('SmartSceneBusinessTopo.getListFail')}
        isEmpty={({ businessList }) => !businessList.length}
        empty={<Empty title={t('SmartSceneBusinessTopo.none')} text={t('SmartSceneBusinessTopo.noneHelp')} />}
      >
        {({ deviceList }) =>
          vlan ? (
            <BusinessView
              key={`${vlan} ${failedRemovals}`}
              {...{ network, vlan }}
              devices={deviceList}
              onOpenSsid={business && openSsid}
              onAddSsid={hasRoomForSsid ? addSsid : undefined}
            />
          ) : (
            <TopologyPage
              path="/realTopo"
              groupId={network.nimboGroupId}
              fields={{ excludeap: true, showDetail: true, reNew: true, virtualEditBtn: true }}
              commands={{}}
            />
          )
        }
      </Reading>
      <ActionListSheet
        visible={sheet === 'add'}
        onClosed={() => setSheet((current) => (current === 'add' ? undefined : current))}
        actList={[
          { act: 'wireless', actName: t('NetSceneSmart.addWireless'), actFunc: add('wireless') },
          { act: 'lineNet', actName: t('NetSceneSmart.addLineNet'), actFunc: add('lineNet') },
        ]}
      />
      <ModalSheet
        isOpen={sheet === 'more'}
        position="bottom"
        label={t('components.more')}
        onDismiss={() => setSheet(undefined)}
      >
        {(close) => (
          <OptionList
            options={[
              {
                key: 'pool',
                label: t('SmartSceneBusinessTopo.addresses'),
                onPress: () => {
                  setEditedPool(undefined);
                  setDraft({});
                  setSheet('pool');
                },
              },
              {
                key: 'delete',
                label: t('common.delete'),
                danger: true,
                onPress: () => {
                  close();
                  askToDelete();
                },
              },
            ]}
            cancel={{ label: t('common.cancel'), onPress: close }}
          />
        )}
      </ModalSheet>
      <PoolSheet
        network={network}
        business={sheet === 'pool' ? business : undefined}
        canSetDhcpPosition={!!plan?.canSetDhcpPostion}
        editedPool={editedPool}
        onEdit={setEditedPool}
        draft={draft}
        isBusy={save.isBusy}
        onSave={save.run}
        onClosed={() => {
          setSheet(undefined);
          setDraft({});
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ message: { padding: space.l } });
