import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { type BarCodeEvent, CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { PopUp } from '#/components/overlay/PopUp';
import { formatMac } from '#/core/helpers/mac';
import { useIsInFront } from '#/core/inFront';
import { back, navigate, replace } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { codeFromPicture } from './codeFromPicture';
import { type CodeTarget, codeTarget, typesFor } from './codeTarget';
import { withScanSession } from './sessionQuery';

/**
 * Reads any code, with the camera or from a picture, and opens what it leads to: the page that adds a device or a
 * bridge, a page of the cloud, or another web page if the user agrees.
 */
export default function ScanQrCode() {
  const navigation = useNavigation();
  const focused = useIsInFront();
  /** Set while a code is handled, because the camera goes on reporting it. */
  const isHandlingCode = useRef(false);
  /** The model of a scanned bridge that needs a project of the older kind. */
  const [legacyBridgeModel, setLegacyBridgeModel] = useState<string>();
  const setHandlingCode = (isHandling: boolean) => {
    isHandlingCode.current = isHandling;
  };
  // When the user returns, the next code counts again.
  useEffect(() => {
    if (focused) isHandlingCode.current = false;
  }, [focused]);
  const acceptNextCode = () => setHandlingCode(false);

  const tellAndGoOn = (message: string) =>
    ask({
      title: I18n.t('common.notice'),
      message,
      buttons: [{ text: I18n.t('common.confirm'), onPress: acceptNextCode }],
      cancelable: false,
    });

  /** Whether a user is signed in. If not, offers the login. */
  const requireLogin = () => {
    if (store.getState().app.nimboAuth) return true;
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('scanQrCode.tips1'),
      buttons: [
        { text: I18n.t('common.cancel'), onPress: () => back() },
        { text: I18n.t('account.loginLabel'), onPress: () => navigate('Login') },
      ],
    });
    return false;
  };

  const openScannedLink = (url: string) => {
    const open = () => navigate('Nimbo4Activity', { url: withScanSession(url) });
    if (isCloudAddress(url)) return requireLogin() && open();
    ask({
      title: I18n.t('scanQrCode.linkTitle'),
      message: url,
      buttons: [
        { text: I18n.t('common.cancel'), onPress: acceptNextCode },
        { text: I18n.t('scanQrCode.openLink'), onPress: open },
      ],
    });
  };

  const openDevice = ({ device, type }: Extract<CodeTarget, { kind: 'device' }>) => {
    if (!requireLogin()) return;
    const { model: deviceModel, sn: deviceSn, mac: deviceMac } = device;
    replace('ScanDeviceQrCode', {
      qrCodeInfo: { deviceType: type.deviceClass ?? '', deviceModel, deviceSn, deviceMac },
    });
  };

  /** Opens what a code leads to, or tells the user why it leads nowhere. */
  const openTarget = (target: CodeTarget) => {
    if (target.kind === 'link') return openScannedLink(target.url);
    if (target.kind === 'device') return openDevice(target);
    if (target.kind === 'bridge') {
      const { model, sn, mac } = target.device;
      return replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
    }
    if (target.kind === 'legacyBridge') return setLegacyBridgeModel(target.model);
    if (target.kind === 'nothing') return tellAndGoOn(I18n.t('scanQrCode.notOurs'));
    // The cloud lists its models only for signed-in users.
    if (requireLogin()) tellAndGoOn(I18n.t('scanQrCode.unknownDevice'));
  };

  const handleCode = async (code: string) => {
    const types = await typesFor(code);
    if (navigation.isFocused()) openTarget(codeTarget(code, types));
  };
  const _onBarCodeRead = ({ data }: BarCodeEvent) => {
    if (isHandlingCode.current || !data) return;
    setHandlingCode(true);
    void handleCode(data);
  };
  const readFromPicture = async () => {
    if (isHandlingCode.current) return;
    // Codes from the camera are ignored meanwhile.
    setHandlingCode(true);
    const code = await codeFromPicture();
    if (code) return handleCode(code);
    if (code === undefined) return acceptNextCode();
    if (navigation.isFocused()) tellAndGoOn(I18n.t('utils.qrCodeNotLegal'));
  };
  useHeader({
    title: I18n.t('scanQrCode.title'),
    right: { label: I18n.t('scanQrCode.picture'), onPress: () => void readFromPicture() },
  });

  const createLegacyProject = () => {
    setLegacyBridgeModel(undefined);
    replace('AddProject');
  };
  return (
    <View style={{ flex: 1, overflow: 'hidden' }}>
      <CommonCamera
        _onBarCodeRead={_onBarCodeRead}
        Extraprops={{ desc: I18n.t('scanQrCode.hint'), paused: !focused }}
      />
      <PopUp
        visible={!!legacyBridgeModel}
        showText={legacyBridgeModel && I18n.t('addDevice.begin2CreateProject', { devType: legacyBridgeModel })}
        sureText={I18n.t('addDevice.rightNow')}
        isSureCallBack={createLegacyProject}
        backdropPressToClose={false}
      />
    </View>
  );
}
