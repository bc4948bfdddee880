import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask as askUser } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { askName } from '#/components/overlay/askName';
import { tell } from '#/components/overlay/tell';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { downloadFirmware, newestOf, shortVersion } from '#/features/upgrade';
import { getWifiName, isNamedBridge } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { applyChanges } from '../setup/applyChanges';
import { BridgeFacts } from './BridgeFacts';
import { useBridgeProjects } from './bridgeProjects';
import { NoProject } from './NoProject';
import { nbDbdeleteDevice, nbDbGetDevice, nbDbUpdateDevice } from './nbDb';
import { newerFirmware, olderBridgeKey, useOlderBridge } from './olderBridge';
import { bridgeName, checkLocation, readBridge, restartBridge } from './oneBridge';
import { PeerRows } from './PeerRows';

/**
 * Shows what is stored about one older wireless bridge and, if the phone is on its Wi-Fi, its current state. The user
 * can name, set up, upgrade, restart and remove it.
 */
export default function NetBrideDetail({ route }: ScreenProps<'NetBrideDetail'>) {
  const t = I18n.t;
  const mac = route.params?.mac ?? '';
  useBridgeProjects();
  // Still shows a removed bridge while the page closes.
  const [firstBridge] = useState(() => nbDbGetDevice(null, null, mac));
  const bridge = nbDbGetDevice(null, null, mac) ?? firstBridge;
  const wifiName = getWifiName(mac);
  const runAtBridge = useOlderBridge({ mac }, { staysOnCancel: true });
  const key = olderBridgeKey({ mac });

  /** The user wants to connect. Otherwise he isn't asked to change the Wi-Fi. */
  const shallConnect = useRef(false);
  const query = useRead(key, async () => {
    if (!shallConnect.current && (await readCurrentSsid()) !== wifiName) return { isAway: true as const };
    shallConnect.current = false;
    try {
      const { peers } = await readBridge(runAtBridge, mac);
      return { peers };
    } catch (error) {
      if (error instanceof Canceled) return { isAway: true as const };
      throw error;
    }
  });
  // The bridge's Wi-Fi may have no Internet, so the phone downloads the firmware before.
  const { hardVersion = '', softVersion = '' } = bridge ?? {};
  const firmwareKey = [...key, 'firmware', hardVersion, softVersion];
  const { target: firmware } =
    useRead(firmwareKey, async () => ({ target: bridge && (await newerFirmware(bridge)) })).data ?? {};
  const version = firmware && shortVersion(newestOf(firmware).versionCode);
  const download = useWrite(
    async () => firmware && downloadFirmware(firmware, () => {}, new AbortController().signal),
    firmwareKey,
    undefined,
    { name: `firmware for ${mac}` },
  );
  const connect = () => {
    shallConnect.current = true;
    void query.refetch();
  };

  const rename = useWrite(
    (name: string) => applyChanges(runAtBridge, mac, { name }),
    key,
    () => toast.showCenterTips(t('netBridgeMng.modLocaSus')),
  );
  const askForName = () =>
    askName({
      title: t('netBridgeMng.setupPosition'),
      id: mac,
      name: bridge && isNamedBridge({ hostname: bridge.deviceAliasName }) ? `${bridge.deviceAliasName}` : '',
      tips: t('netBridgeMng.manuallyRefreshCheckChanges'),
      check: checkLocation,
      onConfirm: rename.run,
    });
  const restart = useWrite(
    () => restartBridge(runAtBridge),
    [],
    () => tell('netBridgeMng.deviceBeingRestarted', t('netBridgeMng.devRebootingTip', { wifiNameEn: wifiName })),
    { name: `restart ${mac}` },
  );
  useHeader({
    title: bridge ? bridgeName(bridge) : '',
    subtitle: bridge?.groupName,
    right: bridge ? { label: t('netBridgeMng.setupPosition'), icon: 'bianji', onPress: askForName } : undefined,
  });
  if (!bridge) return <NoProject />;

  const askToRestart = () =>
    askUser({
      title: t('netBridgeMng.confirmWhetherRestartBridge'),
      message: t('netBridgeMng.confirmWhetherRestartBridgeWait'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netBridgeMng.restart'), onPress: restart.run },
      ],
    });
  const remove = () => {
    nbDbdeleteDevice(bridge.lnid, bridge.groupId, mac);
    back(route);
  };
  const askToDelete = () =>
    askBefore(
      { title: t('netBridgeMng.deleteNamed', { name: bridgeName(bridge) }), message: t('netBridgeMng.deleteTip') },
      remove,
    );
  const { validCameraIP = [], role } = bridge;
  const reFreshConfig = (addresses: string[]) => void nbDbUpdateDevice(null, null, { mac, validCameraIP: addresses });

  return (
    <Screen
      refreshing={query.isFetching && !!query.data}
      onRefresh={connect}
      foot={
        <Button loading={restart.isBusy} onPress={askToRestart}>
          {t('netBridgeMng.restart')}
        </Button>
      }
    >
      {query.data?.isAway ? (
        <LateNotice
          tone="primary"
          icon="wifi"
          text={t('netBridgeMng.lastKnown', { wifi: wifiName })}
          action={t('netBridgeMng.goLink')}
          onAction={connect}
        />
      ) : null}
      {firmware?.existFirmwareFile ? (
        <LateNotice
          text={t('netBridgeMng.newerHeld', { version })}
          action={t('devDetail.upgrade')}
          onAction={() => navigate('Upgrade', { mac, isDetail: true })}
        />
      ) : null}
      {firmware && !firmware.existFirmwareFile ? (
        <LateNotice
          text={t(`netBridgeMng.${download.isBusy ? 'newerComes' : 'newerInCloud'}`, { version })}
          action={t('experienceMgr.download')}
          onAction={download.isBusy ? undefined : download.run}
        />
      ) : null}
      <BridgeFacts bridge={bridge} />
      <Rows>
        <Row
          icon="camera1"
          title={t('netBridgeMng.downCameraIP')}
          value={validCameraIP.length}
          onPress={() => navigate('cameraIP', { validCameraIP, reFreshConfig })}
        />
        <Row
          icon="tune-vertical"
          title={t('netBridgeMng.bridgeSettings')}
          onPress={() => navigate('NetBrideConfigModify', { mac })}
        />
        <Row icon="link-variant" title={t('netBridgeMng.pingTool1')} onPress={() => navigate('PingTool', { mac })} />
      </Rows>
      <Reading query={query}>{({ peers }) => (peers ? <PeerRows peers={peers} role={role} /> : null)}</Reading>
      <Rows>
        <Row title={t('netBridgeMng.removeBridge')} danger arrow={false} onPress={askToDelete} />
      </Rows>
    </Screen>
  );
}
