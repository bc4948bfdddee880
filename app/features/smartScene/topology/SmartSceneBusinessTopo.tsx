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
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { push, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, renewCoveredReads, useRead } from '#/core/useRead';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { getVlanBusinessList } from '#/model/scene/smart/getVlanBusinessList';
import { mostSsids } from '#/model/settings/ssidNumbers';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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

/** Tells whether the user may change the network's Wi-Fis and wired networks. If not, he reads why. */
const mayChangePlan = ({ network, plan }: PlanContext): boolean => {
  const isForbidden = mayWrite(network) === false;
  const isPossible = plan.canAdd || plan.obstacle?.code === sceneObstacles.unknownDevice;
  if (isForbidden) toast.showCenterTips(I18n.t('projectV2.onlyReadSharedProject'), 2000);
  else if (!isPossible) toast.showCenterTips(I18n.t('pageSceneConfig.cannotTip1'), 2000);
  return !isForbidden && isPossible;
};

type RemovalOptions = {
  network: NetworkRecord;
  vlan?: number;
  /** The VLAN's Wi-Fis and wired networks. */
  vlanBusinesses: SceneBusinessItem[];
  /** Called with the time from which the devices' commands count. */
  onDeleted: (startSetTime: number) => void;
  /** Only one write with this name runs at a time. */
  writeName: string;
};

/**
 * Lets the user delete a VLAN with its Wi-Fis and wired networks, once he has confirmed that. A failed removal can be
 * continued, even if the network no longer has the VLAN.
 */
const useVlanRemoval = ({ network, vlan, vlanBusinesses, onDeleted, writeName }: RemovalOptions) => {
  const [failureCount, setFailureCount] = useState(0);
  const removals = useRef(new Map<number | undefined, Removal>()).current;
  const removal = removals.get(vlan) ?? {};
  removals.set(vlan, removal);
  const deleteVlan = () =>
    deleteVlanBusinesses(network, Number(vlan), vlanBusinesses, removal).catch((error) => {
      // Some of its businesses may be deleted. The page loads the VLAN's map again whenever the count changes.
      setFailureCount((count) => count + 1);
      void queryClient.invalidateQueries({ queryKey: detailKey(network, Number(vlan)) });
      throw error;
    });
  const remove = useWrite(deleteVlan, planKey(network), onDeleted, { name: writeName });
  const askToDelete = () => {
    trackEvent(eventRecords.evClickDeleteBusi, { hasConfirm: false }, { network });
    const title = I18n.t('netInfo.deleteWifi', { name: `VLAN ${vlan}` });
    askBefore({ title, message: I18n.t('SmartSceneBusinessTopo.deleteText') }, () => remove.run());
  };
  return {
    askToDelete,
    isBusy: remove.isBusy,
    failureCount,
    isHalfRemoved: isHalfRemoved(removal),
    isAnyHalfRemoved: [...removals.values()].some(isHalfRemoved),
  };
};

type VlanMenuProps = { isOpen: boolean; onEditPool: () => void; onDelete: () => void; onClosed: () => void };

/**
 * Lets the user choose what to do with a VLAN: change the addresses that its clients get, or delete it. `onEditPool`
 * opens another sheet in place of this one.
 */
const VlanMenu = ({ isOpen, onEditPool, onDelete, onClosed }: VlanMenuProps) => (
  <ModalSheet isOpen={isOpen} position="bottom" label={I18n.t('components.more')} onDismiss={onClosed}>
    {(close) => (
      <OptionList
        options={[
          { key: 'pool', label: I18n.t('SmartSceneBusinessTopo.addresses'), onPress: onEditPool },
          {
            key: 'delete',
            label: I18n.t('common.delete'),
            danger: true,
            onPress: () => {
              close();
              onDelete();
            },
          },
        ]}
        cancel={{ label: I18n.t('common.cancel'), onPress: close }}
      />
    )}
  </ModalSheet>
);

/**
 * Shows a network's VLANs on the cloud's map, one at a time. The user can add Wi-Fis and wired networks, change a
 * VLAN's addresses, and delete a VLAN with all its networks.
 */
export default function SmartSceneBusinessTopo({ route }: ScreenProps<'SmartSceneBusinessTopo'>) {
  const t = I18n.t;
  const { network, initVlan } = route.params;
  /** The chosen VLAN. Null for the map of devices, undefined until the user has chosen: then the first VLAN is shown. */
  const [chosenVlan, setChosenVlan] = useState<number | null | undefined>(initVlan ? Number(initVlan) : undefined);
  const [sheet, setSheet] = useState<Sheet>();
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
  // Any of them will do to change the VLAN's addresses, which they share.
  const [business] = vlanBusinesses;

  const renew = () => {
    for (const queryKey of [planKey(network), mapKey(network)]) {
      void queryClient.invalidateQueries({ queryKey });
      void renewCoveredReads(queryKey);
    }
  };
  const showProgress = (startSetTime: number) => {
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
  const removal = useVlanRemoval({ network, vlan, vlanBusinesses, onDeleted: showProgress, writeName });
  const save = useWrite(
    (item: SceneBusinessItem, pool: Pool) => savePool(network, item, pool, draft),
    planKey(network),
    showProgress,
    { name: writeName },
  );

  /** Undefined until the plan has been read. */
  const context: PlanContext | undefined = plan && { network, fromNimbo: true, plan, renew };
  /** Asks whether to add a Wi-Fi or a wired network, if there is room. */
  const askToAdd = () => {
    if (!context || !mayChangePlan(context)) return;
    // Without room for a wired network, there is none for a Wi-Fi either.
    const fullReason = whyFull(network, context.plan, 'lineNet');
    if (fullReason) toast.showCenterTips(fullReason, 2000);
    else setSheet('add');
  };
  const add = (workType: SceneBusinessItem['workType']) => {
    if (context) void addBusiness(context, workType);
  };
  const addSsid = () => {
    if (context && mayChangePlan(context)) void addBusiness(context, 'wireless', business);
  };
  const openSsid = (ssid: string) => {
    const wifi = vlanBusinesses.find(({ wireCfg, workType }) => workType === 'wireless' && wireCfg.ssidName === ssid);
    if (context && wifi) void editBusiness(context, wifi);
  };
  const openMenu = () => {
    if (!context || !business || !mayChangePlan(context)) return;
    if (mayChange(context, business.workType, true)) setSheet('more');
  };
  const openPool = () => {
    setEditedPool(undefined);
    setDraft({});
    setSheet('pool');
  };
  const choose = (vlanId?: number) => {
    if (vlanId) trackEvent(eventRecords.evClickBusiTopoTab, { vlanId }, { network });
    setChosenVlan(vlanId ?? null);
  };

  const isBusy = removal.isBusy || save.isBusy;
  const hasUnfinishedChange = isHalfMade(draft) || removal.isAnyHalfRemoved;
  useHeader({
    title: t('NetInfoDetail.businessTopo'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !isBusy && hasUnfinishedChange && 'halfMade'),
    right: (removal.isHalfRemoved || business) &&
      !isDefaultVlan(vlan) && {
        label: t('components.more'),
        icon: 'hengdian',
        onPress: removal.isHalfRemoved ? removal.askToDelete : openMenu,
        disabled: isBusy,
      },
  });
  const hasRoomForSsid = !!plan && inUse(plan.wirelessList).length < mostSsids(network);
  return (
    <Screen
      isLocked={isBusy}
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
              key={`${vlan} ${removal.failureCount}`}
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
          { act: 'wireless', actName: t('NetSceneSmart.addWireless'), actFunc: () => add('wireless') },
          { act: 'lineNet', actName: t('NetSceneSmart.addLineNet'), actFunc: () => add('lineNet') },
        ]}
      />
      <VlanMenu
        isOpen={sheet === 'more'}
        onEditPool={openPool}
        onDelete={removal.askToDelete}
        onClosed={() => setSheet(undefined)}
      />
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
