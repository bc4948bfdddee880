import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { useHeader } from '#/components/header/useHeader';
import { CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { useWholeWindow } from '#/components/pageWidth';
import { useInsets } from '#/components/screen/useInsets';
import { useWrite } from '#/core/changes/useWrite';
import { formatMac } from '#/core/helpers/mac';
import { useIsInFront } from '#/core/inFront';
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
import { readDeviceCode, type ScanResult } from './readDeviceCode';
import { type Way, WayTabs } from './WayTabs';

type Props = ScreenProps<'ScanDeviceQrCode'>;

/** Adds a device by its code or its serial number: to an existing network, or as the first one of a new project. */
export default function ScanDeviceQrCode({ route }: Props) {
  // With the new project as `network`, the page starts anew for its next device.
  return <Scanner key={route.params?.network?.lnid} route={route} />;
}

/**
 * Lets the user scan a device's code or type its serial number, and adds the device to the network. Without a network,
 * a new project begins with the device.
 */
function Scanner({ route }: Props) {
  const t = I18n.t;
  const { network, isNetInfoDetail, qrCodeInfo, activeTab, projectName } = route.params ?? {};
  const focused = useIsInFront();
  const insets = useInsets();
  const [way, setWay] = useState<Way>(activeTab === 1 ? 'type' : 'scan');
  const [newDevice, setNewDevice] = useState<NewDevice | undefined>(qrCodeInfo && { ...noDevice, ...qrCodeInfo });
  /** A code is being handled. The camera keeps reporting it. */
  const isHandlingCode = useRef(false);
  const acceptNextCode = () => {
    isHandlingCode.current = false;
  };
  // When the user comes back, the next code counts again.
  useEffect(() => {
    if (focused) isHandlingCode.current = false;
  }, [focused]);

  /**
   * Shows a scanned device. For a wireless bridge, opens the page that creates a bridge project. For an older bridge,
   * first asks the user whether to create a project, which is of another kind.
   */
  const openScanResult = (scanResult: ScanResult) => {
    if (scanResult.kind === 'device') {
      acceptNextCode();
      return setNewDevice(scanResult.device);
    }
    if (scanResult.kind === 'bridge') {
      const { model, sn, mac } = scanResult.device;
      return replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
    }
    ask({
      title: t('common.notice'),
      message: t('addDevice.begin2CreateProject', { devType: scanResult.model }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel', onPress: acceptNextCode },
        { text: t('addDevice.rightNow'), onPress: () => replace('AddProject') },
      ],
    });
  };
  const tellScanFailed = (message: string) =>
    ask({
      title: t('addDevice.scanFailed'),
      message,
      cancelable: false,
      buttons: [{ text: t('common.confirm'), onPress: acceptNextCode }],
    });

  const readCode = useWrite(
    async (code: string) => {
      const types = await typesFor(code);
      try {
        // Opened by a tool of the network, the page refuses devices that can't join it, such as bridges.
        return readDeviceCode(code, types, isNetInfoDetail ? network : undefined);
      } catch (error) {
        return (error as Error).message;
      }
    },
    [],
    (scanResult) => (typeof scanResult === 'string' ? tellScanFailed(scanResult) : openScanResult(scanResult)),
  );
  const handleCode = (code: string) => {
    if (isHandlingCode.current || !code) return;
    isHandlingCode.current = true;
    readCode.run(code);
  };
  const scanPicture = async () => {
    if (isHandlingCode.current) return;
    // What the camera sees meanwhile doesn't count.
    isHandlingCode.current = true;
    const code = await codeFromPicture();
    const hasPicture = code !== undefined;
    if (code) readCode.run(code);
    else if (!hasPicture) acceptNextCode();
    else tellScanFailed(t('utils.qrCodeNotLegal'));
  };

  // The form takes it, too: the tabs at the foot would jump sideways once a code is read.
  useWholeWindow();
  const isCamera = way === 'scan' && !newDevice;
  useHeader({
    title: t('addDevice.addDevice'),
    subtitle: network?.networkName,
    right: isCamera ? { label: t('scanQrCode.picture'), onPress: () => void scanPicture() } : undefined,
  });
  const chooseWay = (newWay: Way) => {
    setNewDevice(undefined);
    setWay(newWay);
  };

  const source = way === 'type' ? 'handy' : 'qrcode';
  const addToProject = useWrite(
    async (device: NewDevice) => {
      if (!network) return device;
      const { nimboGroupId, lnid } = network;
      userLogConfig(userLogData.toolBox, userLogData.toolBox.addDeviceFinish, nimboGroupId, lnid);
      await addToNetwork(network, device, source);
      return device;
    },
    network ? networkKey(network) : [],
    (device) => {
      const { password: _, ...addedDevice } = device;
      chooseWay('scan');
      if (network) navigate('KeepAddDevice', { network, ...addedDevice });
    },
  );
  /** Adds the device to the network, or begins a new project with it. */
  const addOrBeginProject = (device: NewDevice) => {
    const { password: _, ...entry } = device;
    trackEvent(eventRecords.evScanDevice, network ? 'Current' : 'New', { ...entry, ...(network && { network }) });
    if (network) return addToProject.run(device);
    if (device.deviceType === 'PYK') return replace('BridgeCreate', { isSnCreate: true, s: device.deviceSn });
    navigate('ScanCreateNewNet', { ...device, activeTab: way === 'type' ? 1 : 0, projectName });
  };

  return (
    <View style={styles.page}>
      <SafeAreaInsetsContext.Provider value={{ ...insets, bottom: 0 }}>
        <View style={styles.view}>
          {isCamera ? (
            <CommonCamera
              _onBarCodeRead={({ data }) => handleCode(data)}
              Extraprops={{ desc: t('addDevice.hint'), paused: !focused }}
            />
          ) : (
            <DeviceForm
              key={way + newDevice?.deviceSn}
              scannedDevice={newDevice}
              isNewProject={!network}
              isBusy={addToProject.isBusy}
              onAdd={addOrBeginProject}
              onSearch={
                network && !newDevice ? () => navigate('ConflictList', { network, fromNimbo: true }) : undefined
              }
            />
          )}
        </View>
      </SafeAreaInsetsContext.Provider>
      <WayTabs value={way} disabled={addToProject.isBusy} onChange={chooseWay} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  view: { flex: 1, overflow: 'hidden' },
});
