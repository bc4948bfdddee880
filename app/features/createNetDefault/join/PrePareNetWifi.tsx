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

const isOn = async (ssid: string) => !!ssid && (await checkWifiConnect([{ ssidName: ssid }], ssid)).success;

/** Brings the phone onto the Wi-Fi of a new device, or goes on with the one that it is on. */
export default function PrePareNetWifi({ route }: ScreenProps<'PrePareNetWifi'>) {
  const t = I18n.t;
  const { isNeedListenPing = false, ssidName = '', isOvraDevice = false, isBridge: areBridges } = route.params ?? {};
  useHeader({ title: t('createNet2.joinDeviceWifi') });
  /** The phone's Wi-Fi, if a device answers on it. */
  const [current, setPresent] = useState('');
  const [isUnfound, setUnfound] = useState(false);
  const [withoutWifi, setWithoutWifi] = useState(0);

  // Sends its own ping: the result of the opener's ping may have come before this page.
  const look = useWrite(
    async () => (isNeedListenPing ? await deviceEchoes() : isOvraDevice) && (await isOn(ssidName)),
    [],
    (isThere) => {
      if (!isThere) return;
      setPresent(ssidName);
      recordJoining(ssidName, 0, '', 'CREATE_NET_WIFI');
    },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    if (ssidName && (isNeedListenPing || isOvraDevice)) look.run();
  }, []);

  const join = useWrite(
    /** `leftWifi`: the one that the user wants to leave. If he is still on it, he has chosen none. */
    async (leftWifi?: string) => {
      const ssid = await pickWifi();
      if (ssid !== leftWifi) setPresent('');
      setWithoutWifi(ssid ? 0 : withoutWifi + 1);
      if (!ssid) {
        setUnfound(false);
        recordJoining('', -1, '没有连接任何Wi-Fi');
        throw new Error(t('createNet2.noConnWiFi'));
      }
      if (ssid === leftWifi) return '';
      await commonDelay(WIFI_SETTLING_MS);
      const isThere = await deviceIsNear();
      setUnfound(!isThere);
      recordJoining(ssid, isThere ? 0 : -1, isThere ? '' : '连接可能不是简畅网络');
      if (isThere) return ssid;
      throw new Error(
        (await isMetered()) ? t('createNet2.curNetNoWireless') : addNoAnswerHint(t('createNet2.connNoBokDeviceTry')),
      );
    },
    [],
    (ssid) => ssid && goOn(ssid),
  );

  const open = useWrite(
    () => isOn(current),
    [],
    (isThere) => {
      if (!isThere) return setPresent('');
      trackEvent(eventRecords.evCnClickDirectMgr, { isBridge: isBridge(current) });
      goOn(current);
    },
  );
  const addOther = () => {
    trackEvent(eventRecords.evCnClickConnectOther);
    join.run(current);
  };

  const isSetUp = kindOfWifi(current) === 'configured';
  return (
    <JoinPage
      isBridge={areBridges}
      joinedWifi={current && { name: current, text: t(isSetUp ? 'createNet2.manageOrAdd' : 'createNet2.newOrOther') }}
      isDeviceMissing={isUnfound}
      isStuck={isStuck(withoutWifi)}
      busyTextKey={join.isBusy ? 'common.wifiConnecting' : look.isBusy ? 'createNet2.lookingForDevice' : undefined}
      isOpening={open.isBusy}
      onJoin={() => join.run()}
      onOther={addOther}
      onOpen={() => open.run()}
    />
  );
}
