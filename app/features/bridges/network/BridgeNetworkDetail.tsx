import { useEffect, useRef } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { askName } from '#/components/overlay/askName';
import { Empty } from '#/components/screen/Empty';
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
import { networkKey } from '#/model/readKeys';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { validateName } from '#/model/validateName';
import { isPykDeviceExcuting } from '#/services/device/bridges/bridgeCare';
import { errorMessage } from '#/services/device/DeviceError';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { ping } from '#/services/device/measurement';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { BridgeTarget } from '../access/BridgeAccess';
import { isElsewhere, isIn } from '../access/belonging';
import { getApInfo, getGroupName, getPykDeviceHostName } from '../access/bridgeNames';
import { accessOf, atBridge } from '../access/bridgeSession';
import { ConnectGuide } from '../access/ConnectGuide';
import { findOnlineBridge, Installing, openBridges } from '../access/openBridges';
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

/** Without `place`, the phone has to join a bridge's Wi-Fi first. `fault`: why the current connection doesn't do. */
type Found = { target?: undefined; fault?: unknown } | { target: BridgeTarget; bridges: BridgesOfNetwork };

const hasInternet = async () => {
  const answer = await ping(settings.endpoints.nimboPingBridge, 1);
  return !!answer && answer.lossRate < 100;
};

/** The bridges of a project, pair by pair, and their common settings. */
export default function BridgeNetworkDetail({ route }: ScreenProps<'BridgeNetworkDetail'>) {
  const t = I18n.t;
  const { network, fromNimbo, isMixNet = !network.isBridgeProject } = route.params;
  const { lnid } = network;
  const isInCloud = network.syncNimboStatus === 'SYNCOK';
  const goHome = () => (isMixNet ? back(route) : navigate('HomeTabs'));
  useBackButton(goHome);

  const reached = useRef<BridgeTarget>(undefined);
  const isChosen = useRef(false);
  const open = async () => {
    // On an unknown Wi-Fi another device may answer, so sign in only once the user has confirmed it. If the bridges' Wi-Fis
    // aren't known yet, a Wi-Fi with Internet counts as unknown.
    const isForeign = async () =>
      !isWifiOf(network, await readCurrentSsid()) &&
      (!!network.ssidList?.length || (isInCloud && (await hasInternet())));
    if (!fromNimbo && !isChosen.current && (await isForeign())) return undefined;
    return openBridges(network, fromNimbo);
  };
  /** Returns why the cloud doesn't reach the bridges either. If it does, switches the page to the cloud. */
  const findCloudFault = async () => {
    if (!isInCloud || isMixNet) return undefined;
    if (!(await hasInternet())) return new Error(t('netBridgeMng.noInternet'));
    try {
      await findOnlineBridge(network);
    } catch (error) {
      return error;
    }
    if (!isChosen.current) setParams(route, { fromNimbo: true });
    return undefined;
  };
  const key = bridgesKey({ lnid }, fromNimbo ? 'cloud' : 'site');
  const query = useRead(key, async (): Promise<Found> => {
    try {
      reached.current ??= await open();
      const target = reached.current;
      return target ? { target, bridges: await loadBridges(target, isMixNet) } : { fault: await findCloudFault() };
    } catch (error) {
      if (error instanceof Canceled) goHome();
      // If the cloud reaches none of the bridges, the user can still join their Wi-Fi.
      const isCut = fromNimbo && !isMixNet && !reached.current && !(error instanceof Canceled);
      // The next read connects anew: if this bridge has lost its power, another one answers.
      if (fromNimbo || error instanceof OtherBridge) reached.current = undefined;
      if (!isCut && !(error instanceof OtherBridge)) throw error;
      return { fault: error };
    }
  });
  const { data, refetch, isFetching, dataUpdatedAt } = query;
  const isAfar = fromNimbo && !(data && !data.target);
  /** On site another bridge answers only once the phone is on its Wi-Fi. */
  const canRetry = (fault: unknown) => fromNimbo || !(fault instanceof OtherBridge);
  const openHere = () => {
    isChosen.current = true;
    if (fromNimbo) setParams(route, { fromNimbo: false });
    else void refetch();
  };

  const rename = useWrite(
    async (name: string) => {
      trackEvent(eventRecords.ChangeNetName, name, { network, fromNimbo });
      await setNetworkName(network, name, isAfar);
    },
    networkKey({ lnid }),
    () => toast.showCenterTips(t('netBridgeMng.modifyProjectNameSuccess')),
  );
  const askForName = () => {
    if (!isAfar) return toast.showCenterTips(t('netBridgeMng.failedChangeProjectName'));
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
    subtitle: t(isAfar ? 'netBridgeMng.cloudManagement' : 'netBridgeMng.fieldManagement'),
    right:
      isMixNet || data?.target?.isReadOnly
        ? undefined
        : { label: t('netBridgeMng.proNameMod'), icon: 'bianji', onPress: askForName },
    onBack: goHome,
  });

  return (
    <Screen refreshing={isFetching && !!data} onRefresh={refetch}>
      <NotStored lnid={lnid} />
      <Reading query={query} failure={t('netBridgeMng.failedBridgeNetworkInformation')}>
        {(found) =>
          found.target ? (
            <Bridges {...found} isMixNet={isMixNet} readKey={key} readAt={dataUpdatedAt} />
          ) : (
            <>
              {found.fault ? (
                <Notice
                  text={errorMessage(found.fault)}
                  {...recoveryAction(found.fault, canRetry(found.fault) ? refetch : undefined, fromNimbo)}
                />
              ) : null}
              {found.fault instanceof Installing ? null : <ConnectGuide network={network} onConnected={openHere} />}
            </>
          )
        }
      </Reading>
    </Screen>
  );
}

const nameOfLost = ({ aliasName: hostname, productClass: dev_type, mac }: DeviceRecord) =>
  getPykDeviceHostName({ hostname, dev_type, mac });

type Props = {
  target: BridgeTarget;
  bridges: BridgesOfNetwork;
  /** There are other devices, which share their Wi-Fis with the bridges. */
  isMixNet: boolean;
  readKey: string[];
  readAt: number;
};

function Bridges({ target, bridges, isMixNet, readKey, readAt }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, isReadOnly } = target;
  const { pairs, totalNum, isNormal, isNew, newSnList, targetSn } = bridges;
  const currentTarget = () => ({ ...target, deviceInfo: accessOf(target) });
  const shared = () => ({ ...currentTarget(), wifiName: accessOf(target).wifiName });

  const isAgain = useRef(false);
  const merge = useWrite(
    () =>
      mergeBridges(target, bridges, isAgain.current).catch((error) => {
        isAgain.current = true;
        throw error;
      }),
    readKey,
    undefined,
    { name: `merge ${network.lnid}` },
  );
  const added = listed(
    bridgesOf(pairs)
      .filter(({ sn }) => newSnList.includes(sn))
      .map((bridge) => getPykDeviceHostName(bridge)),
  );
  const otherBridges = bridgesOf(pairs).filter((bridge) => isElsewhere(bridge, network));
  // Read again with each new list of pairs, which may have them back.
  const offline = useRead([...readKey, 'lost', readAt], () => findLostBridges(target));
  const lost = (offline.data ?? []).filter(
    ({ serialNumber }) => !bridgesOf(pairs).some(({ sn }) => sn === serialNumber),
  );
  const installation = useInstallation(
    network,
    lost.map(({ serialNumber }) => serialNumber),
  );
  // A bridge that is offline while it installs firmware has to keep its power.
  const isInstalling = !!installation.data?.isRunning;
  const isMissed = lost.length > 0 && !isInstalling && !installation.isPending;
  const isKnown = lost.length > 0 && !!installation.data;
  const wasInstalling = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it is over
  useEffect(() => {
    // Unknown until the lost bridges have been read again.
    if (!isKnown) return;
    if (wasInstalling.current && !isInstalling) void queryClient.invalidateQueries({ queryKey: readKey });
    wasInstalling.current = isInstalling;
  }, [isInstalling, isKnown]);
  const isWell = isNormal && !lost.length;
  const wellStatus = offline.isError ? 'common.unknow' : 'common.normal';
  /** All bridges of the project, also those that are offline. */
  const ownBridges = () => [
    ...bridgesOf(pairs)
      .filter((bridge) => isIn(bridge, networkIdOf(network)))
      .map((bridge) => ({ sn: bridge.sn, name: getPykDeviceHostName(bridge) })),
    ...lost.map((bridge) => ({ sn: bridge.serialNumber, name: nameOfLost(bridge) })),
  ];
  // The lost bridges are removed in the cloud, also on site.
  const remove = useWrite((item: DeviceRecord) => removeDevice({ network, fromNimbo: true, item }), readKey);
  const askToRemove = (bridge: DeviceRecord) =>
    askBefore(
      {
        title: t('devDetail.removeTitle', { name: nameOfLost(bridge) }),
        message: t('devDetail.removeText'),
        act: t('devDetail.remove'),
      },
      () => remove.run(bridge),
    );
  const askToMerge = () =>
    ask({
      title: t('netBridgeMng.addNewBridges'),
      message: t(isNew ? 'netBridgeMng.deviceAreNewDevice' : 'netBridgeMng.newBridgesJoin', { names: added }),
      buttons: [
        { text: t('netBridgeMng.notAdd'), style: 'cancel' },
        { text: t('netBridgeMng.addThem'), onPress: merge.run },
      ],
    });
  // Nothing can be set through a new bridge until it belongs to the project.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asks once
  useEffect(() => {
    if (isNew && !isReadOnly) askToMerge();
  }, [isNew]);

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
    (upgradeList) => upgradeList && navigate('BridgeUpgrade', { ...currentTarget(), upgradeList }),
  );

  return (
    <>
      <BridgeStatusHeader
        status={t(isWell ? wellStatus : 'netBridgeMng.somethingUnusual')}
        note={isMissed ? t('netBridgeMng.lostBridges', { names: listed(lost.map(nameOfLost)) }) : undefined}
        isNormal={isWell}
        totalNum={totalNum}
      />
      {isInstalling ? <Notice icon="progress-clock" text={t('deviceUpdate.keepPower')} /> : null}
      {offline.isError ? (
        <Notice text={t('netBridgeMng.lostNotRead')} {...recoveryAction(offline.error, offline.refetch, true)} />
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
      {merge.isBusy ? (
        <Notice tone="primary" text={t('netBridgeMng.joinNetwork')} />
      ) : added && targetSn && !isReadOnly ? (
        <Notice
          tone="primary"
          icon="plus-circle"
          text={t('netBridgeMng.newBridges', { names: added })}
          action={t('netBridgeMng.addThem')}
          onAction={askToMerge}
        />
      ) : null}
      {isNew || isReadOnly ? null : (
        <Rows title={t('netBridgeMng.allBridges')}>
          <Row
            icon="bianji"
            title={t('netBridgeMng.batchNote')}
            note={t('netBridgeMng.batchNoteText')}
            onPress={() =>
              navigate('BridgeBatchHostName', { ...shared(), wdsList: pairs, wdsListIdx: Object.keys(pairs) })
            }
          />
          {isMixNet ? null : (
            <Row
              icon="wifi"
              title={t('netBridgeMng.wholeNetworkControl')}
              note={t('netBridgeMng.wholeNetworkControlText')}
              onPress={() => navigate('BridgeMgrWifiConfig', shared())}
            />
          )}
          <Row
            icon="key"
            title={t('createNet.managePwd')}
            onPress={() => navigate('BridgeMgrPasswordConfig', { ...shared(), bridges: ownBridges() })}
          />
          <Row icon="shengji" title={t('upgradeNet.onkeyUpgrade')} disabled={upgrade.isBusy} onPress={upgrade.run} />
        </Rows>
      )}
      {isMissed && !isNew && !isReadOnly ? (
        <Rows>
          {lost.map((bridge) => (
            <Row
              key={bridge.serialNumber}
              title={t('netBridgeMng.removeBridge')}
              value={nameOfLost(bridge)}
              danger
              arrow={false}
              disabled={remove.isBusy}
              onPress={() => askToRemove(bridge)}
            />
          ))}
        </Rows>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ others: { ...type.note, marginHorizontal: space.xs } });
