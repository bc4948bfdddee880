import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { pickWifi } from '#/components/network/pickWifi';
import { useWrite } from '#/core/changes/useWrite';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { commonDelay } from '#/core/helpers/time';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import {
  deviceEchoes,
  deviceIsNear,
  isMetered,
  isStuck,
  JoinPage,
  kindOfWifi,
  recordJoining,
} from '#/features/createNet';
import { checkWifiConnect } from '#/services/device/phoneWifi';

const WIFI_SETTLING_MS = 3000;

const isBridge = (ssid: string) => kindOfWifi(ssid) === 'bridge';

const goOn = (ssid: string) => {
  if (isBridge(ssid)) return navigate('BridgeCreate', { wifiName: ssid, isConnectCreate: true });
  navigate('FindNetTopo', { SSID: ssid, isSsidConnected: true, isNewNetwork: true, showLoadingPortText: '' });
};

const isOnWifi = async (ssid: string) => !!ssid && (await checkWifiConnect([{ ssidName: ssid }], ssid)).success;

/**
 * Has the user join the Wi-Fi of a new device, and opens the next step of the set-up as soon as a device answers there.
 * If the phone is on such a Wi-Fi already, he can go on with that or join another.
 */
export default function PrePareNetWifi({ route }: ScreenProps<'PrePareNetWifi'>) {
  const t = I18n.t;
  const { isNeedListenPing = false, ssidName = '', isOvraDevice = false, isBridge: areBridges } = route.params ?? {};
  useHeader({ title: t('createNet2.joinDeviceWifi') });
  /** The phone's Wi-Fi, if a device answers on it. */
  const [joinedSsid, setJoinedSsid] = useState('');
  const [isDeviceMissing, setDeviceMissing] = useState(false);
  const [triesWithoutWifi, setTriesWithoutWifi] = useState(0);

  // Sends its own ping: the result of the opener's ping may have come before this page.
  const findDevice = useWrite(
    async () => (isNeedListenPing ? await deviceEchoes() : isOvraDevice) && (await isOnWifi(ssidName)),
    [],
    (hasDevice) => {
      if (!hasDevice) return;
      setJoinedSsid(ssidName);
      recordJoining(ssidName, 0, '', 'CREATE_NET_WIFI');
    },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    if (ssidName && (isNeedListenPing || isOvraDevice)) findDevice.run();
  }, []);

  /** Lets the user choose a Wi-Fi in the phone's settings, and goes on if a device answers there. */
  const join = useWrite(
    /** `leftSsid`: the Wi-Fi that the user wants to leave. If he is still on it, he has chosen none. */
    async (leftSsid?: string) => {
      const ssid = await pickWifi();
      if (ssid !== leftSsid) setJoinedSsid('');
      setTriesWithoutWifi(ssid ? 0 : triesWithoutWifi + 1);
      if (!ssid) {
        setDeviceMissing(false);
        recordJoining('', -1, '没有连接任何Wi-Fi');
        throw new Error(t('createNet2.noConnWiFi'));
      }
      if (ssid === leftSsid) return '';
      await commonDelay(WIFI_SETTLING_MS);
      const hasDevice = await deviceIsNear();
      setDeviceMissing(!hasDevice);
      recordJoining(ssid, hasDevice ? 0 : -1, hasDevice ? '' : '连接可能不是简畅网络');
      if (hasDevice) return ssid;
      throw new Error(
        (await isMetered()) ? t('createNet2.curNetNoWireless') : addNoAnswerHint(t('createNet2.connNoBokDeviceTry')),
      );
    },
    [],
    (ssid) => ssid && goOn(ssid),
  );

  const openJoinedNetwork = useWrite(
    () => isOnWifi(joinedSsid),
    [],
    (isStillOnWifi) => {
      if (!isStillOnWifi) return setJoinedSsid('');
      trackEvent(eventRecords.evCnClickDirectMgr, { isBridge: isBridge(joinedSsid) });
      goOn(joinedSsid);
    },
  );
  const joinOtherWifi = () => {
    trackEvent(eventRecords.evCnClickConnectOther);
    join.run(joinedSsid);
  };

  const isSetUp = kindOfWifi(joinedSsid) === 'configured';
  return (
    <JoinPage
      isBridge={areBridges}
      joinedWifi={
        joinedSsid && { name: joinedSsid, text: t(isSetUp ? 'createNet2.manageOrAdd' : 'createNet2.newOrOther') }
      }
      isDeviceMissing={isDeviceMissing}
      isStuck={isStuck(triesWithoutWifi)}
      busyTextKey={
        join.isBusy ? 'common.wifiConnecting' : findDevice.isBusy ? 'createNet2.lookingForDevice' : undefined
      }
      isOpening={openJoinedNetwork.isBusy}
      onJoin={() => join.run()}
      onOther={joinOtherWifi}
      onOpen={() => openJoinedNetwork.run()}
    />
  );
}
