import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { useHeader } from '#/components/header/useHeader';
import { CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { useInsets } from '#/components/screen/useInsets';
import { useWrite } from '#/core/changes/useWrite';
import { formatMac } from '#/core/helpers/mac';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { codeFromPicture, typesFor } from '#/features/appPages';
import { networkKey } from '#/model/readKeys';
import { addToNetwork } from './addToNetwork';
import { DeviceForm } from './DeviceForm';
import { type NewDevice, noDevice } from './NewDevice';
import { type Scanned, scannedDevice } from './scannedDevice';
import { type Way, WayTabs } from './WayTabs';

type Props = ScreenProps<'ScanDeviceQrCode'>;

/** Adds a device by its code or its serial number: to an existing network, or as the first one of a new project. */
export default function ScanDeviceQrCode({ route }: Props) {
  // With the new project as `network`, the page starts anew for its next device.
  return <Scanner key={route.params?.network?.lnid} route={route} />;
}

function Scanner({ route }: Props) {
  const t = I18n.t;
  const { network, isNetInfoDetail, qrCodeInfo, activeTab, projectName } = route.params ?? {};
  const focused = useIsFocused();
  const insets = useInsets();
  const [way, setWay] = useState<Way>(activeTab === 1 ? 'type' : 'scan');
  const [scanned, setScanned] = useState<NewDevice | undefined>(qrCodeInfo && { ...noDevice, ...qrCodeInfo });
  /** A code is being handled. The camera keeps reporting it. */
  const isReading = useRef(false);
  const rearm = () => {
    isReading.current = false;
  };
  // When the user comes back, the next code counts again.
  useEffect(() => {
    if (focused) isReading.current = false;
  }, [focused]);

  const handleFound = (found: Scanned) => {
    if (found.kind === 'device') {
      rearm();
      return setScanned(found.device);
    }
    if (found.kind === 'bridge') {
      const { model, sn, mac } = found.device;
      return replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
    }
    ask({
      title: t('common.notice'),
      message: t('addDevice.begin2CreateProject', { devType: found.model }),
      cancelable: false,
      buttons: [
        { text: t('common.cancel'), style: 'cancel', onPress: rearm },
        { text: t('addDevice.rightNow'), onPress: () => replace('AddProject') },
      ],
    });
  };
  const refuse = (message: string) =>
    ask({
      title: t('addDevice.scanFailed'),
      message,
      cancelable: false,
      buttons: [{ text: t('common.confirm'), onPress: rearm }],
    });

  const reading = useWrite(
    async (code: string) => {
      const types = await typesFor(code);
      try {
        return scannedDevice(code, types, isNetInfoDetail ? network : undefined);
      } catch (error) {
        return (error as Error).message;
      }
    },
    [],
    (found) => (typeof found === 'string' ? refuse(found) : handleFound(found)),
  );
  const onCode = (code: string) => {
    if (isReading.current || !code) return;
    isReading.current = true;
    reading.run(code);
  };
  const fromPicture = async () => {
    if (isReading.current) return;
    // What the camera sees meanwhile doesn't count.
    isReading.current = true;
    const code = await codeFromPicture();
    if (code) reading.run(code);
    else if (code === undefined) rearm();
    else refuse(t('utils.qrCodeNotLegal'));
  };

  const isCamera = way === 'scan' && !scanned;
  useHeader({
    title: t('addDevice.addDevice'),
    subtitle: network?.networkName,
    right: isCamera ? { label: t('scanQrCode.picture'), onPress: () => void fromPicture() } : undefined,
  });
  const choose = (next: Way) => {
    setScanned(undefined);
    setWay(next);
  };

  const source = way === 'type' ? 'handy' : 'qrcode';
  const add = useWrite(
    async (device: NewDevice) => {
      if (!network) return device;
      const { nimboGroupId, lnid } = network;
      userLogConfig(userLogData.toolBox, userLogData.toolBox.addDeviceFinish, nimboGroupId, lnid);
      await addToNetwork(network, device, source);
      return device;
    },
    network ? networkKey(network) : [],
    (device) => {
      const { password: _, ...added } = device;
      choose('scan');
      if (network) navigate('KeepAddDevice', { network, ...added });
    },
  );
  const onAdd = (device: NewDevice) => {
    const { password: _, ...entry } = device;
    trackEvent(eventRecords.evScanDevice, network ? 'Current' : 'New', { ...entry, ...(network && { network }) });
    if (network) return add.run(device);
    if (device.deviceType === 'PYK') return replace('BridgeCreate', { isSnCreate: true, s: device.deviceSn });
    navigate('ScanCreateNewNet', { ...device, activeTab: way === 'type' ? 1 : 0, projectName });
  };

  return (
    <View style={styles.page}>
      <SafeAreaInsetsContext.Provider value={{ ...insets, bottom: 0 }}>
        <View style={styles.view}>
          {isCamera ? (
            <CommonCamera
              _onBarCodeRead={({ data }) => onCode(data)}
              Extraprops={{ desc: t('addDevice.hint'), paused: !focused }}
            />
          ) : (
            <DeviceForm
              key={way + scanned?.deviceSn}
              scanned={scanned}
              isNewProject={!network}
              isBusy={add.isBusy}
              onAdd={onAdd}
              onSearch={network && !scanned ? () => navigate('ConflictList', { network, fromNimbo: true }) : undefined}
            />
          )}
        </View>
      </SafeAreaInsetsContext.Provider>
      <WayTabs value={way} disabled={add.isBusy} onChange={choose} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  view: { flex: 1, overflow: 'hidden' },
});
