import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { pickWifi } from '#/components/network/pickWifi';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { commonDelay } from '#/core/helpers/time';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { checkWifiConnect, readCurrentSsid } from '#/services/device/phoneWifi';
import { deviceAnswers, deviceIsNear, kindOfWifi } from './findDevice';
import { JoinPage } from './JoinPage';
import { isMetered, isStuck, record } from './joining';

const goOn = (wifiName: string, event = eventRecords.evConnectNetAndFindTopo) => {
  const isBridge = kindOfWifi(wifiName) === 'bridge';
  trackEvent(event, { isBridge });
  if (isBridge) return navigate('BridgeCreate', { wifiName, isConnectCreate: true });
  navigate('FindNetTopo3', { SSID: wifiName, isSsidConnected: true, isNewNetwork: true, showLoadingPortText: '' });
};

/**
 * Has the user join the Wi-Fi of a new device, and goes on as soon as a device answers there. Asks him first if the
 * Wi-Fi leads to a single device only, or if the phone is already on the Wi-Fi of a network.
 */
export default function PrePareNetWifi3({ route }: ScreenProps<'PrePareNetWifi3'>) {
  const t = I18n.t;
  useHeader({ title: t('createNet2.joinDeviceWifi') });
  /** The phone's Wi-Fi, if its network is already set up. */
  const [joinedSsid, setJoinedSsid] = useState('');
  const [isDeviceMissing, setDeviceMissing] = useState(false);
  const [triesWithoutWifi, setTriesWithoutWifi] = useState(0);

  /** Goes on if one of our devices is behind the Wi-Fi. */
  const checkDevice = useWrite(
    async (ssid: string) => {
      const hasDevice = await deviceAnswers();
      setDeviceMissing(!hasDevice);
      record(ssid, hasDevice ? 0 : -1, hasDevice ? '' : '连接可能不是简畅网络');
      if (hasDevice) return ssid;
      trackEvent(eventRecords.evClickWrongWiFiTip, { wifiName: ssid });
      throw new Error(
        (await isMetered()) ? t('createNet2.curNetNoWireless') : addNoAnswerHint(t('createNet2.connNoBokDeviceTry')),
      );
    },
    [],
    (ssid) => goOn(ssid),
  );

  /** Asks whether to go on with this Wi-Fi, from which only a single device can be reached, or to join another one. */
  const askAboutSingleDevice = (ssid: string): number =>
    ask({
      message: t('createNet3.findSsidSingle'),
      closeOnBackdrop: true,
      buttons: [
        {
          text: t('createNet3.reConnectBtn'),
          style: 'cancel',
          onPress: () => {
            trackEvent(eventRecords.evClickSReconnectWiFi3);
            join.run(ssid);
          },
        },
        {
          text: t('createNet3.continueBtn'),
          onPress: () => {
            trackEvent(eventRecords.evClickSContinue3);
            checkDevice.run(ssid);
          },
        },
      ],
    });

  /** Lets the user choose a Wi-Fi in the phone's settings, then checks the devices behind it. */
  const join = useWrite(
    /** `leftSsid`: the Wi-Fi that the user wants to leave. If he is still on it, he has chosen none. */
    async (leftSsid?: string) => {
      trackEvent(eventRecords.evClickJumpToWiFi3);
      const ssid = await pickWifi();
      if (ssid !== leftSsid) setJoinedSsid('');
      setTriesWithoutWifi(ssid ? 0 : triesWithoutWifi + 1);
      if (!ssid) {
        setDeviceMissing(false);
        record('', -1, '没有连接任何Wi-Fi');
        trackEvent(eventRecords.evClickNoWiFiTip);
        throw new Error(t('createNet2.noConnWiFi'));
      }
      // The connection has to settle before a device can be asked.
      await commonDelay(500);
      return ssid === leftSsid ? '' : ssid;
    },
    [],
    (ssid) => {
      if (kindOfWifi(ssid) === 'single') askAboutSingleDevice(ssid);
      else if (ssid) checkDevice.run(ssid);
    },
  );

  /** Looks whether the phone is on a device's Wi-Fi already. */
  const findDevice = useWrite(
    async () => {
      const ssid = await readCurrentSsid();
      return ssid && (await deviceIsNear()) ? ssid : '';
    },
    [],
    (ssid) => {
      if (!ssid) return;
      record(ssid, 0, '', 'CREATE_NET_WIFI');
      const kind = kindOfWifi(ssid);
      if (kind === 'single') askAboutSingleDevice(ssid);
      else if (kind === 'configured') setJoinedSsid(ssid);
      else goOn(ssid);
    },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    if (route.params.ssidName) findDevice.run();
  }, []);

  const openJoinedNetwork = useWrite(
    async () => (await checkWifiConnect([{ ssidName: joinedSsid }], joinedSsid)).success,
    [],
    // `false` means that the phone has left that Wi-Fi.
    (isOn) => (isOn ? goOn(joinedSsid, eventRecords.evClickMngPro3) : setJoinedSsid('')),
  );
  const joinOtherWifi = () => {
    trackEvent(eventRecords.evClickAddOther3);
    join.run(joinedSsid);
  };

  const isLooking = findDevice.isBusy || checkDevice.isBusy;
  return (
    <JoinPage
      isBridge={route.params.isBridge}
      joinedWifi={joinedSsid && { name: joinedSsid, text: t('createNet2.manageOrAdd') }}
      isDeviceMissing={isDeviceMissing}
      isStuck={isStuck(triesWithoutWifi)}
      busyTextKey={join.isBusy ? 'common.wifiConnecting' : isLooking ? 'createNet2.lookingForDevice' : undefined}
      isOpening={openJoinedNetwork.isBusy}
      onJoin={() => join.run()}
      onOther={joinOtherWifi}
      onOpen={() => openJoinedNetwork.run()}
    />
  );
}
