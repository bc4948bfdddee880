import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { type BarCodeEvent, CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { PopUp } from '#/components/overlay/PopUp';
import { formatMac } from '#/core/helpers/mac';
import { back, navigate, replace } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { codeFromPicture } from './codeFromPicture';
import { type CodeTarget, codeTarget, typesFor } from './codeTarget';
import { withScanSession } from './sessionQuery';

type Offer = { showText: string; sureText: string; processType: 'goback' | 'gotoOldProject' };

/** Scans any code: devices, pages of the cloud and other links. */
export default function ScanQrCode() {
  const navigation = useNavigation();
  const focused = useIsFocused();
  /** Set while a code is handled, because the camera goes on reporting it. */
  const hasScan = useRef(false);
  const [offer, setOffer] = useState<Offer>();
  const onBack = (value: boolean) => {
    hasScan.current = value;
  };
  // When the user returns, the next code counts again.
  useEffect(() => {
    if (focused) hasScan.current = false;
  }, [focused]);
  const rearm = () => onBack(false);

  const tell = (message: string) =>
    ask({
      title: I18n.t('common.notice'),
      message,
      buttons: [{ text: I18n.t('common.confirm'), onPress: rearm }],
      cancelable: false,
    });

  const _checkUserLogin = () => {
    if (store.getState().app.nimboAuth) return true;
    ask({
      title: I18n.t('common.notice'),
      message: I18n.t('scanQrCode.tips1'),
      cancelable: false,
      buttons: [
        { text: I18n.t('common.cancel'), onPress: () => back() },
        { text: I18n.t('account.loginLabel'), onPress: () => navigate('Login') },
      ],
    });
    return false;
  };

  const openLink = (url: string) => {
    const open = () => navigate('Nimbo4Activity', { url: withScanSession(url) });
    if (isCloudAddress(url)) return _checkUserLogin() && open();
    ask({
      title: I18n.t('scanQrCode.linkTitle'),
      message: url,
      cancelable: false,
      buttons: [
        { text: I18n.t('common.cancel'), onPress: rearm },
        { text: I18n.t('scanQrCode.openLink'), onPress: open },
      ],
    });
  };

  const openDevice = ({ device, type }: Extract<CodeTarget, { kind: 'device' }>) => {
    if (!_checkUserLogin()) return;
    const { model: deviceModel, sn: deviceSn, mac: deviceMac } = device;
    replace('ScanDeviceQrCode', {
      qrCodeInfo: { deviceType: type.deviceClass ?? '', deviceModel, deviceSn, deviceMac },
    });
  };

  const follow = (target: CodeTarget) => {
    if (target.kind === 'link') return openLink(target.url);
    if (target.kind === 'device') return openDevice(target);
    if (target.kind === 'bridge') {
      const { model, sn, mac } = target.device;
      return replace('BridgeCreate', { m: formatMac(mac), d: model, s: sn });
    }
    if (target.kind === 'legacyBridge') {
      return setOffer({
        showText: I18n.t('addDevice.begin2CreateProject', { devType: target.model }),
        sureText: I18n.t('addDevice.rightNow'),
        processType: 'gotoOldProject',
      });
    }
    if (target.kind === 'nothing') return tell(I18n.t('scanQrCode.notOurs'));
    // The cloud lists its models only for signed-in users.
    if (_checkUserLogin()) tell(I18n.t('scanQrCode.unknownDevice'));
  };

  const read = async (code: string) => {
    const types = await typesFor(code);
    if (navigation.isFocused()) follow(codeTarget(code, types));
  };
  const _onBarCodeRead = ({ data }: BarCodeEvent) => {
    if (hasScan.current || !data) return;
    onBack(true);
    void read(data);
  };
  const onPressOpenPic = async () => {
    if (hasScan.current) return;
    // Codes from the camera are ignored meanwhile.
    onBack(true);
    const code = await codeFromPicture();
    if (code) return read(code);
    if (code === undefined) return rearm();
    if (navigation.isFocused()) tell(I18n.t('utils.qrCodeNotLegal'));
  };
  useHeader({
    title: I18n.t('scanQrCode.title'),
    right: { label: I18n.t('scanQrCode.picture'), onPress: () => void onPressOpenPic() },
  });

  const processPopup = () => {
    setOffer(undefined);
    if (offer?.processType === 'gotoOldProject') replace('AddProject');
    else back();
  };
  return (
    <View style={{ flex: 1, overflow: 'hidden' }}>
      <CommonCamera
        _onBarCodeRead={_onBarCodeRead}
        Extraprops={{ desc: I18n.t('scanQrCode.hint'), paused: !focused }}
      />
      <PopUp
        visible={!!offer}
        showText={offer?.showText}
        sureText={offer?.sureText ?? I18n.t('common.gotit')}
        isSureCallBack={processPopup}
        backdropPressToClose={false}
      />
    </View>
  );
}
