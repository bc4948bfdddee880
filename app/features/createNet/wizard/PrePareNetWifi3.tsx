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

/** Brings the phone onto the Wi-Fi of a new device. */
export default function PrePareNetWifi3({ route }: ScreenProps<'PrePareNetWifi3'>) {
  const t = I18n.t;
  useHeader({ title: t('createNet2.joinDeviceWifi') });
  /** The phone's Wi-Fi, if its network is already set up. */
  const [current, setPresent] = useState('');
  const [isUnfound, setUnfound] = useState(false);
  const [withoutWifi, setWithoutWifi] = useState(0);

  const probe = useWrite(
    async (ssid: string) => {
      const isThere = await deviceAnswers();
      setUnfound(!isThere);
      record(ssid, isThere ? 0 : -1, isThere ? '' : '连接可能不是简畅网络');
      if (isThere) return ssid;
      trackEvent(eventRecords.evClickWrongWiFiTip, { wifiName: ssid });
      throw new Error(
        (await isMetered()) ? t('createNet2.curNetNoWireless') : addNoAnswerHint(t('createNet2.connNoBokDeviceTry')),
      );
    },
    [],
    (ssid) => goOn(ssid),
  );

  const askAboutSingle = (ssid: string) =>
    ask({
      message: t('createNet3.findSsidSingle'),
      closeOnBackdrop: true,
      buttons: [
        {
          text: t('createNet3.reConnectBtn'),
          style: 'cancel',
          onPress: () => trackEvent(eventRecords.evClickSReconnectWiFi3),
        },
        {
          text: t('createNet3.continueBtn'),
          onPress: () => {
            trackEvent(eventRecords.evClickSContinue3);
            probe.run(ssid);
          },
        },
      ],
    });

  const join = useWrite(
    /** `left`: the Wi-Fi that the user wants to leave. If he is still on it, he has chosen none. */
    async (left?: string) => {
      trackEvent(eventRecords.evClickJumpToWiFi3);
      const ssid = await pickWifi();
      if (ssid !== left) setPresent('');
      setWithoutWifi(ssid ? 0 : withoutWifi + 1);
      if (!ssid) {
        setUnfound(false);
        record('', -1, '没有连接任何Wi-Fi');
        trackEvent(eventRecords.evClickNoWiFiTip);
        throw new Error(t('createNet2.noConnWiFi'));
      }
      // The connection has to settle before a device can be asked.
      await commonDelay(500);
      return ssid === left ? '' : ssid;
    },
    [],
    (ssid) => {
      if (kindOfWifi(ssid) === 'single') askAboutSingle(ssid);
      else if (ssid) probe.run(ssid);
    },
  );

  const look = useWrite(
    async () => {
      const ssid = await readCurrentSsid();
      return ssid && (await deviceIsNear()) ? ssid : '';
    },
    [],
    (ssid) => {
      if (!ssid) return;
      record(ssid, 0, '', 'CREATE_NET_WIFI');
      const kind = kindOfWifi(ssid);
      if (kind === 'single') askAboutSingle(ssid);
      else if (kind === 'configured') setPresent(ssid);
      else goOn(ssid);
    },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    if (route.params.ssidName) look.run();
  }, []);

  const manage = useWrite(
    async () => (await checkWifiConnect([{ ssidName: current }], current)).success,
    [],
    // `false` means that the phone has left that Wi-Fi.
    (isOn) => (isOn ? goOn(current, eventRecords.evClickMngPro3) : setPresent('')),
  );
  const addOther = () => {
    trackEvent(eventRecords.evClickAddOther3);
    join.run(current);
  };

  return (
    <JoinPage
      isBridge={route.params.isBridge}
      present={current && { name: current, text: t('createNet2.manageOrAdd') }}
      isUnfound={isUnfound}
      isStuck={isStuck(withoutWifi)}
      doing={
        join.isBusy ? 'common.wifiConnecting' : look.isBusy || probe.isBusy ? 'createNet2.lookingForDevice' : undefined
      }
      isOpening={manage.isBusy}
      onJoin={() => join.run()}
      onOther={addOther}
      onOpen={() => manage.run()}
    />
  );
}
