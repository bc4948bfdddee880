import { useEffect, useRef } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { askName } from '#/components/overlay/askName';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps, setParams, useBackButton } from '#/core/navigation';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { NotStored } from '#/features/createNet';
import { removeDevice } from '#/features/devDetail';
import { deviceUpgradeProcess, useInstallation } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isBridgeRestarting, isRestarting } from '#/model/devices/sentAway';
import { networkKey } from '#/model/readKeys';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { validateName } from '#/model/validateName';
import { isPykDeviceExcuting } from '#/services/device/bridges/bridgeCare';
import type { WdsPairEntry } from '#/services/device/bridges/bridgeRecords';
import { errorMessage } from '#/services/device/DeviceError';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { ping } from '#/services/device/measurement';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { BridgeTarget } from '../access/BridgeAccess';
import { isElsewhere, isIn } from '../access/belonging';
import { getApInfo, getGroupName, getPykDeviceHostName } from '../access/bridgeNames';
import { accessOf, atBridge } from '../access/bridgeSession';
import { ConnectGuide } from '../access/ConnectGuide';
import { findOnlineBridge, Installing, openBridges, withCurrentRight } from '../access/openBridges';
import { BridgePairTopology } from '../access/topology/BridgePairTopology';
import { BridgeStatusHeader } from '../access/topology/BridgeStatusHeader';
import { bridgesKey } from '../access/useBridge';
import { findUpgrades } from './findUpgrades';
import {
  type BridgesOfNetwork,
  bridgesOf,
  findLostBridges,
  isWifiOf,
  loadBridges,
  OtherBridge,
  othersStay,
} from './loadBridges';
import { mergeBridges } from './mergeBridges';
import { readVersions } from './sendFirmware';

/** Without `target`, the phone has to join a bridge's Wi-Fi first. `fault`: why the current connection doesn't do. */
type Connection = { target?: undefined; fault?: unknown } | { target: BridgeTarget; bridges: BridgesOfNetwork };

const hasInternet = async () => {
  const answer = await ping(settings.endpoints.nimboPingBridge, 1);
  return !!answer && answer.lossRate < 100;
};

/**
 * Connects to the wireless bridges of a project, on site or through the cloud, and shows them. If the phone isn't on
 * their Wi-Fi, changes to the cloud. If that doesn't reach them either, asks the user to join their Wi-Fi. `isMixNet`:
 * the network has other devices, too. Then the page doesn't change to the cloud.
 */
export default function BridgeNetworkDetail({ route }: ScreenProps<'BridgeNetworkDetail'>) {
  const t = I18n.t;
  const { network, fromNimbo, isMixNet = !network.isBridgeProject } = route.params;
  const { lnid } = network;
  const isInCloud = network.syncNimboStatus === 'SYNCOK';
  const goHome = () => (isMixNet ? back(route) : navigate('HomeTabs'));
  useBackButton(goHome);

  const openedTarget = useRef<BridgeTarget>(undefined);
  const isWifiConfirmed = useRef(false);
  /** Returns undefined if the phone has to join a bridge's Wi-Fi first. */
  const connect = async () => {
    // On an unknown Wi-Fi another device may answer, so sign in only once the user has confirmed it. If the bridges'
    // Wi-Fis aren't known yet, a Wi-Fi with Internet counts as unknown.
    const isUnknownWifi = async () =>
      !isWifiOf(network, await readCurrentSsid()) &&
      (!!network.ssidList?.length || (isInCloud && (await hasInternet())));
    if (!fromNimbo && !isWifiConfirmed.current && (await isUnknownWifi())) return undefined;
    return openBridges(network, fromNimbo);
  };
  /** Changes the page to the cloud if that reaches a bridge. Returns the error if it doesn't. */
  const changeToCloud = async () => {
    if (!isInCloud || isMixNet) return undefined;
    if (!(await hasInternet())) return new Error(t('netBridgeMng.noInternet'));
    try {
      await findOnlineBridge(network);
    } catch (error) {
      return error;
    }
    // A user who has joined a Wi-Fi for the bridges wants to reach them there.
    if (!isWifiConfirmed.current) setParams(route, { fromNimbo: true });
    return undefined;
  };
  const key = bridgesKey({ lnid }, fromNimbo ? 'cloud' : 'site');
  const query = useRead(key, async (): Promise<Connection> => {
    try {
      const target = openedTarget.current ? await withCurrentRight(openedTarget.current) : await connect();
      openedTarget.current = target;
      return target ? { target, bridges: await loadBridges(target, isMixNet) } : { fault: await changeToCloud() };
    } catch (error) {
      if (error instanceof Canceled) goHome();
      // If the cloud reaches none of the bridges, the user can still join their Wi-Fi.
      const isCloudCutOff = fromNimbo && !isMixNet && !openedTarget.current && !(error instanceof Canceled);
      // The next read connects anew: if this bridge has lost its power, another one answers.
      if (fromNimbo || error instanceof OtherBridge) openedTarget.current = undefined;
      if (!isCloudCutOff && !(error instanceof OtherBridge)) throw error;
      return { fault: error };
    }
  });
  const { data, refetch, isFetching } = query;
  const mustJoinWifi = !!data && !data.target;
  const isThroughCloud = fromNimbo && !mustJoinWifi;
  /** On site another bridge answers only once the phone is on its Wi-Fi. */
  const canRetry = (fault: unknown) => fromNimbo || !(fault instanceof OtherBridge);
  /** Connects on site, once the user has joined a bridge's Wi-Fi. */
  const openOnSite = () => {
    isWifiConfirmed.current = true;
    if (fromNimbo) setParams(route, { fromNimbo: false });
    else void refetch();
  };

  const rename = useWrite(
    async (name: string) => {
      trackEvent(eventRecords.ChangeNetName, name, { network, fromNimbo });
      await setNetworkName(network, name, isThroughCloud);
    },
    networkKey({ lnid }),
    () => toast.showCenterTips(t('netBridgeMng.modifyProjectNameSuccess')),
  );
  const askForName = () => {
    if (!isThroughCloud) return toast.showCenterTips(t('netBridgeMng.failedChangeProjectName'));
    askName({
      title: t('netBridgeMng.proNameMod'),
      id: lnid,
      name: network.networkName ?? '',
      check: (name) => validateName(name).message,
      onConfirm: rename.run,
    });
  };
  useHeader({
    title: network.networkName ?? '',
    note: t(isThroughCloud ? 'netBridgeMng.cloudManagement' : 'netBridgeMng.fieldManagement'),
    right:
      isMixNet || data?.target?.isReadOnly
        ? undefined
        : { label: t('netBridgeMng.proNameMod'), icon: 'bianji', onPress: askForName },
    onBack: goHome,
  });

  return (
    <Screen refreshing={isFetching && !!data} onRefresh={() => void queryClient.invalidateQueries({ queryKey: key })}>
      <NotStored lnid={lnid} />
      <Reading query={query} failure={t('netBridgeMng.failedBridgeNetworkInformation')}>
        {(connection) =>
          connection.target ? (
            <Bridges {...connection} isMixNet={isMixNet} readKey={key} />
          ) : (
            <>
              {connection.fault ? (
                <Notice
                  text={errorMessage(connection.fault)}
                  {...recoveryAction(connection.fault, canRetry(connection.fault) ? refetch : undefined, fromNimbo)}
                />
              ) : null}
              {connection.fault instanceof Installing ? null : (
                <ConnectGuide network={network} onConnected={openOnSite} />
              )}
            </>
          )
        }
      </Reading>
    </Screen>
  );
}

const nameOfLostBridge = ({ aliasName: hostname, productClass: dev_type, mac }: DeviceRecord) =>
  getPykDeviceHostName({ hostname, dev_type, mac });

/**
 * Finds the wireless bridges of a project that have lost their link, and lets the user remove them. Reads the project
 * again once they have installed their firmware.
 */
const useLostBridges = (target: BridgeTarget, pairs: WdsPairEntry[], readKey: string[]) => {
  const { network } = target;
  const lostKey = [...readKey, 'lost'];
  const query = useRead(lostKey, () => findLostBridges(target));
  const linkedSns = bridgesOf(pairs).map(({ sn }) => sn);
  const lostBridges = (query.data ?? []).filter(({ serialNumber }) => !linkedSns.includes(serialNumber));
  const installation = useInstallation(
    network,
    lostBridges.map(({ serialNumber }) => serialNumber),
  );
  // A bridge that is offline while it installs firmware has to keep its power.
  const isInstalling = installation.data?.isRunning;
  const wasInstalling = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it is over
  useEffect(() => {
    if (isInstalling === undefined) return;
    if (wasInstalling.current && !isInstalling) void queryClient.invalidateQueries({ queryKey: readKey });
    wasInstalling.current = isInstalling;
  }, [isInstalling]);

  // The lost bridges are removed in the cloud, also on site.
  const remove = useWrite(async (item: DeviceRecord) => {
    await removeDevice({ network, fromNimbo: true, item });
    // It would stay on the page until the cloud has answered again.
    queryClient.setQueryData<DeviceRecord[]>(lostKey, (bridges) =>
      bridges?.filter(({ serialNumber }) => serialNumber !== item.serialNumber),
    );
  }, readKey);
  const askToRemove = (bridge: DeviceRecord) =>
    askBefore(
      {
        title: I18n.t('devDetail.removeTitle', { name: nameOfLostBridge(bridge) }),
        message: I18n.t('devDetail.removeText'),
        act: I18n.t('devDetail.remove'),
      },
      () => remove.run(bridge),
    );
  const areReasonsKnown = !isInstalling && !installation.isPending;
  const missingBridges = areReasonsKnown ? lostBridges.filter((bridge) => !isRestarting(bridge)) : [];
  return { query, lostBridges, missingBridges, isInstalling, askToRemove, isRemoving: remove.isBusy };
};

type NewBridgesProps = { target: BridgeTarget; bridges: BridgesOfNetwork; readKey: string[] };

/**
 * Offers to add wireless bridges that belong to no project yet, but are linked with those of this one. Adds them if the
 * user agrees. If the connected bridge is new itself (`isNew`), asks him at once.
 */
function NewBridges({ target, bridges, readKey }: NewBridgesProps) {
  const t = I18n.t;
  const { pairs, isNew, newSnList, targetSn } = bridges;
  const hasFailed = useRef(false);
  const merge = useWrite(
    () =>
      mergeBridges(target, bridges, hasFailed.current).catch((error) => {
        hasFailed.current = true;
        throw error;
      }),
    readKey,
    undefined,
    { name: `merge ${target.network.lnid}` },
  );
  const newBridges = bridgesOf(pairs).filter(({ sn }) => newSnList.includes(sn));
  const names = listed(newBridges.map((bridge) => getPykDeviceHostName(bridge)));
  const askToMerge = () =>
    ask({
      title: t('netBridgeMng.addNewBridges'),
      message: t(isNew ? 'netBridgeMng.deviceAreNewDevice' : 'netBridgeMng.newBridgesJoin', { names }),
      buttons: [
        { text: t('netBridgeMng.notAdd'), style: 'cancel' },
        { text: t('netBridgeMng.addThem'), onPress: merge.run },
      ],
    });
  // Nothing can be set through a new bridge until it belongs to the project.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asks once
  useEffect(() => {
    if (isNew && !target.isReadOnly) askToMerge();
  }, [isNew]);

  if (merge.isBusy) return <LateNotice tone="primary" text={t('netBridgeMng.joinNetwork')} />;
  // `targetSn`: a bridge of the project, which takes in the new ones.
  if (!names || !targetSn || target.isReadOnly) return null;
  return (
    <LateNotice
      tone="primary"
      icon="plus-circle"
      text={t('netBridgeMng.newBridges', { names })}
      action={t('netBridgeMng.addThem')}
      onAction={askToMerge}
    />
  );
}

type Props = {
  target: BridgeTarget;
  bridges: BridgesOfNetwork;
  /** There are other devices, which share their Wi-Fis with the bridges. */
  isMixNet: boolean;
  readKey: string[];
};

/**
 * Shows the linked wireless bridges of a project, those that are new and those that have lost their link. Below them,
 * the user finds the settings that all share, and newer firmware.
 */
function Bridges({ target, bridges, isMixNet, readKey }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, isReadOnly } = target;
  const { pairs, totalNum, isNormal, isNew } = bridges;
  const currentTarget = () => ({ ...target, deviceInfo: accessOf(target) });
  const wifiParams = () => ({ ...currentTarget(), wifiName: accessOf(target).wifiName });
  const otherBridges = bridgesOf(pairs).filter((bridge) => isElsewhere(bridge, network));
  const lost = useLostBridges(target, pairs, readKey);
  const { lostBridges, missingBridges } = lost;
  const isAnyRestarting = isBridgeRestarting(
    network.lnid,
    bridgesOf(pairs).map(({ sn }) => sn),
  );
  const isAllWell = isNormal && !lostBridges.length;
  const wellStatus = lost.query.isError ? 'common.unknow' : 'common.normal';
  const status = isAllWell ? wellStatus : 'netBridgeMng.somethingUnusual';
  /** All bridges of the project, also those that are offline. */
  const ownBridges = () => [
    ...bridgesOf(pairs)
      .filter((bridge) => isIn(bridge, networkIdOf(network)))
      .map((bridge) => ({ sn: bridge.sn, name: getPykDeviceHostName(bridge) })),
    ...lostBridges.map((bridge) => ({ sn: bridge.serialNumber, name: nameOfLostBridge(bridge) })),
  ];

  const upgrade = useWrite(
    async () => {
      trackEvent(eventRecords.evClickUpdateBtn, '', { network, fromNimbo });
      if (fromNimbo) return void (await deviceUpgradeProcess(undefined, network, true));
      const currentBridges = await readVersions(target);
      const { code, hasImg } = await atBridge(target, (weburl, sid) => isPykDeviceExcuting(weburl, sid, true));
      if (code !== 0) throw new Error(t('netInfo.upgradeErrTip'));
      if (hasImg === 1) throw new Error(t('netBridgeMng.equipmentBeingUpgraded'));
      return findUpgrades(currentBridges, networkIdOf(network));
    },
    [],
    (upgrades) => upgrades && navigate('BridgeUpgrade', { ...currentTarget(), ...upgrades }),
  );

  return (
    <>
      <BridgeStatusHeader
        status={t(isAnyRestarting ? 'devDetail.restarting' : status)}
        isNormal={isAllWell || isAnyRestarting}
        totalNum={totalNum}
      />
      {missingBridges.length ? (
        <LateNotice text={t('netBridgeMng.lostBridges', { names: listed(missingBridges.map(nameOfLostBridge)) })} />
      ) : null}
      {lost.isInstalling ? <LateNotice icon="progress-clock" text={t('deviceUpdate.keepPower')} /> : null}
      {lost.query.isError ? (
        <LateNotice
          text={t('netBridgeMng.lostNotRead')}
          {...recoveryAction(lost.query.error, lost.query.refetch, true)}
        />
      ) : null}
      {isReadOnly ? <Notice tone="primary" text={t('projectV2.onlyReadSharedProject')} /> : null}
      {pairs.length ? null : (
        <Empty title={t('netBridgeMng.noBridgeInformationFound')} text={t('netBridgeMng.makeSureBridge')} />
      )}
      {pairs.map(({ list_pair: pair }, index) => {
        const { deviceList } = pair;
        const [firstBridge] = deviceList;
        return (
          <BridgePairTopology
            key={firstBridge?.sn ?? index}
            {...pair}
            index={index}
            isRestarting={isAnyRestarting}
            showDetail
            onPress={() =>
              navigate('BridgeGroupDetail', {
                ...currentTarget(),
                groupIndex: `${index}`,
                apSn: (getApInfo(deviceList) ?? firstBridge)?.sn,
                groupName: getGroupName(deviceList, index),
              })
            }
          />
        );
      })}
      {otherBridges.length ? <Text style={styles.others}>{othersStay(otherBridges)}</Text> : null}
      <NewBridges target={target} bridges={bridges} readKey={readKey} />
      {isNew || isReadOnly ? null : (
        <Rows title={t('netBridgeMng.allBridges')}>
          <Row
            icon="bianji"
            title={t('netBridgeMng.batchNote')}
            note={t('netBridgeMng.batchNoteText')}
            onPress={() =>
              navigate('BridgeBatchHostName', { ...wifiParams(), wdsList: pairs, wdsListIdx: Object.keys(pairs) })
            }
          />
          {isMixNet ? null : (
            <Row
              icon="wifi"
              title={t('netBridgeMng.wholeNetworkControl')}
              note={t('netBridgeMng.wholeNetworkControlText')}
              onPress={() => navigate('BridgeMgrWifiConfig', wifiParams())}
            />
          )}
          <Row
            icon="key"
            title={t('createNet.managePwd')}
            onPress={() => navigate('BridgeMgrPasswordConfig', { ...wifiParams(), bridges: ownBridges() })}
          />
          <Row icon="shengji" title={t('upgradeNet.onkeyUpgrade')} disabled={upgrade.isBusy} onPress={upgrade.run} />
        </Rows>
      )}
      {missingBridges.length && !isNew && !isReadOnly ? (
        <Rows>
          {missingBridges.map((bridge) => (
            <Row
              key={bridge.serialNumber}
              title={t('netBridgeMng.removeBridge')}
              value={nameOfLostBridge(bridge)}
              danger
              arrow={false}
              disabled={lost.isRemoving}
              onPress={() => lost.askToRemove(bridge)}
            />
          ))}
        </Rows>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ others: { ...type.note, marginHorizontal: space.xs } });
