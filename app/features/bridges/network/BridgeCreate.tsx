import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { pickWifi } from '#/components/network/pickWifi';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { Canceled } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getWifiName, isBridgeWifi } from '#/services/device/bridges/bridgeRecords';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { BridgePairTopology } from '../access/topology/BridgePairTopology';
import type { NewBridges } from '../routes';
import { BridgeWifi } from './BridgeWifi';
import { doDeleteNetwork } from './createNetAndConfig';
import { type ExaminedBridge, examineBridge, isFree } from './examineBridge';
import { isBridgeConnectNimbo } from './isBridgeConnectNimbo';
import { bridgesOf, othersStay } from './loadBridges';

type Params = ScreenProps<'BridgeCreate'>['route']['params'];

/** Returns the Wi-Fi of the bridge that the user has chosen, or an empty text. "-bxxxx" is only a placeholder. */
const wifiOfBridge = (params: Params) => {
  if ('m' in params) return getWifiName(params.m);
  const name = 'wifiName' in params ? params.wifiName : '';
  return name.includes('-bxxxx') ? '' : name;
};

const leave = () => navigate('HomeTabs');

type FoundProps = {
  newBridges: NewBridges;
  /** Searches behind this Wi-Fi. */
  searchAgain: (wifiName?: string) => void;
};

/**
 * Shows the wireless bridges that were found, and leads on to the creation of their project. If an earlier try has
 * begun that, the user can finish it or undo it. Bridges that belong to another project stay there.
 */
function FoundBridges({ newBridges, searchAgain }: FoundProps) {
  const t = I18n.t;
  /** Frees the bridges of an unfinished project. */
  const takeBack = useWrite(
    async (bridges: NewBridges) => {
      await doDeleteNetwork(bridges);
      return bridges.deviceInfo.wifiName;
    },
    [],
    searchAgain,
  );
  const askToTakeBack = (bridges: NewBridges) => {
    const message = t('netBridgeMng.takeBackText', { name: bridges.begun?.networkName });
    askBefore({ title: t('common.notice'), message, act: t('netBridgeMng.takeBack') }, () => takeBack.run(bridges));
  };

  const { begun: unfinishedProject } = newBridges;
  const otherBridges = bridgesOf(newBridges.wdsList).filter((bridge) => !isFree(bridge, newBridges.network));
  const goOn = () => navigate(Constant.isIntlVersion() ? 'BridgeCreateCountryCode' : 'BridgeCreateNetwork', newBridges);
  return (
    <Screen
      foot={[
        unfinishedProject ? (
          <Button key="back" loading={takeBack.isBusy} onPress={() => askToTakeBack(newBridges)}>
            {t('netBridgeMng.takeBack')}
          </Button>
        ) : (
          <Button key="again" onPress={() => searchAgain(newBridges.deviceInfo.wifiName)}>
            {t('createNet2.discoverAgain')}
          </Button>
        ),
        <Button key="next" type="primary" disabled={takeBack.isBusy} onPress={goOn}>
          {t(unfinishedProject ? 'netBridgeMng.finishProject' : 'createNet.nextStep')}
        </Button>,
      ]}
    >
      {unfinishedProject ? (
        <Notice text={t('netBridgeMng.projectBegun', { name: unfinishedProject.networkName })} />
      ) : (
        <Notice
          tone="success"
          text={t('netBridgeMng.bridgesFound', { count: newBridges.totalNum - otherBridges.length })}
        />
      )}
      {otherBridges.length ? <Notice tone="primary" text={othersStay(otherBridges)} /> : null}
      {newBridges.wdsList.map(({ list_pair: pair }, index) => (
        <BridgePairTopology key={pair.deviceList[0]?.sn ?? index} {...pair} index={index} />
      ))}
    </Screen>
  );
}

/**
 * Has the user join the Wi-Fi of a wireless bridge, and finds the bridges that are linked with it. Then leads on to a
 * new project for them, or opens the one that they have.
 */
export default function BridgeCreate({ route }: ScreenProps<'BridgeCreate'>) {
  const t = I18n.t;
  const { params } = route;
  useHeader({
    title: t('netBridgeMng.createBridgeProject'),
    right: { label: t('netBridgeMng.operGuide'), icon: 'help-circle', onPress: () => navigate('BridgeGuide') },
  });
  const wifiName = wifiOfBridge(params);
  /** Only a QR code tells a bridge's MAC address (`m`). Without it, the phone may join the Wi-Fi of any bridge. */
  const isOneBridge = 'm' in params;
  /** From the QR code, or typed by the user. */
  const sn = 's' in params ? params.s : '';
  const { data: cloudState } = useRead(['bridge in cloud', sn], async () =>
    sn ? isBridgeConnectNimbo(sn) : { isConnect: false, msg: '' },
  );
  const [newBridges, setNewBridges] = useState<NewBridges>();

  /**
   * Opens the bridge's project, or lists the bridges if they are new. If the bridge is of an older model or its
   * firmware is too old, tells the user so.
   */
  const openExamined = (bridge: ExaminedBridge | undefined) => {
    if (bridge?.kind === 'new') return setNewBridges(bridge.found);
    if (bridge?.kind === 'known') {
      const { network } = bridge;
      return replace('BridgeNetworkDetail', { network, fromNimbo: false, isMixNet: !network.isBridgeProject });
    }
    if (bridge?.kind === 'legacy') {
      const { productClass } = bridge;
      return ask({
        title: t('common.notice'),
        message: t('netBridgeMng.startCreatingBridgeProject', { productClass }),
        buttons: [{ text: t('createNetPreWork.startNow'), onPress: () => replace('AddProject') }],
        cancelable: false,
      });
    }
    if (bridge?.kind === 'outdated') {
      ask({
        title: t('common.notice'),
        message: t('netBridgeMng.supportManagement'),
        buttons: [{ text: t('common.gotit'), onPress: leave }],
        cancelable: false,
      });
    }
  };
  const [searchFault, setSearchFault] = useState<string>();
  const search = useWrite(examineBridge, [], openExamined, { setFault: setSearchFault });

  const searchAgain = (wifi = '') => {
    setNewBridges(undefined);
    search.run(wifi);
  };
  const [joinFault, setJoinFault] = useState<string>();
  const join = useWrite(
    async () => {
      // A bridge's Wi-Fi has no password, so most phones can join it by themselves.
      const isJoined = isBridgeWifi(wifiName) && (await wifiFindAndConnect(wifiName, '')) === 0;
      const ssid = isJoined ? wifiName : await pickWifi();
      if (!ssid) throw new Error(t('netBridgeMng.connectWifiOfBridge'));
      if (isOneBridge && ssid !== wifiName) throw new Error(t('netBridgeMng.pleaseConnect', { ssid: wifiName }));
      return ssid;
    },
    [],
    (ssid) => search.run(ssid),
    { setFault: setJoinFault },
  );

  /** Searches at once if the phone is on the bridge's Wi-Fi already. */
  const checkWifi = useWrite(
    async () => {
      if (!(await mayUseWifi())) throw new Canceled();
      return readCurrentSsid();
    },
    [],
    (ssid) => {
      // With `deviceInfo`, a search has just found the bridge over this Wi-Fi.
      const isOnBridgeWifi = 'deviceInfo' in params || (wifiName ? ssid === wifiName : isBridgeWifi(ssid));
      if (ssid && isOnBridgeWifi) search.run(ssid);
    },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it opens
  useEffect(() => checkWifi.run(), []);

  if (search.isBusy) {
    return (
      <Screen>
        <RunProgress title={t('netBridgeMng.moreBridgesFoundWithNetwork')} note={t('createNet2.holdOn')} needsPhone />
      </Screen>
    );
  }
  if (newBridges) {
    return <FoundBridges newBridges={newBridges} searchAgain={searchAgain} />;
  }
  const fault = searchFault ?? joinFault;
  return (
    <Screen
      foot={
        <Button type="primary" loading={join.isBusy || checkWifi.isBusy} onPress={join.run}>
          {t('createNet2.goForConnect')}
        </Button>
      }
    >
      {fault ? <LateNotice tone="danger" text={fault} /> : null}
      {cloudState?.msg ? <Notice text={cloudState.msg} /> : null}
      <BridgeWifi wifiName={wifiName}>
        {wifiName ? null : (
          <Rows>
            <Row
              icon="saomatianjia"
              title={t('netBridgeMng.sweepCodeAdd')}
              note={t('netBridgeMng.codeTellsWifi')}
              onPress={() => replace('BridgeScanCode')}
            />
          </Rows>
        )}
      </BridgeWifi>
    </Screen>
  );
}
