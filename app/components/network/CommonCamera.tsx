import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { QrScanner } from '#/platform/camera';
import { platformName, requestPermission } from '#/platform/phone';
import { fill, radius, space, type } from '../theme';

export type BarCodeEvent = { type: string; data: string };

type Props = {
  _onBarCodeRead?: (event: BarCodeEvent) => void;
  Extraprops?: { desc?: string; torch?: boolean; paused?: boolean; style?: StyleProp<ViewStyle> };
};

/**
 * Shows the camera's picture for scanning QR codes, with a frame and a tip. Asks the user for the right to use the
 * camera, and says so if it may not be used. While a code is in view, `_onBarCodeRead` gets it again and again.
 */
export function CommonCamera({ _onBarCodeRead, Extraprops = {} }: Props) {
  const window = useWindowDimensions();
  const { desc = I18n.t('common.cameraZoomTip'), ...camera } = Extraprops;
  const codeType = platformName === 'ios' ? 'org.iso.QRCode' : 'QR_CODE';
  /** Why the camera may not be used. Empty when it may, undefined until that is known. */
  const [fault, setFault] = useState<string>();
  useEffect(() => {
    // Without the permission the picture stays black, and the phone doesn't ask for it.
    void requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') }).then(({ success, msg }) =>
      setFault(success ? '' : msg),
    );
  }, []);
  const frameSize = Math.min(window.width * 0.68, window.height * 0.33, 280);
  return (
    <View style={[styles.ground, { width: window.width, height: window.height }]}>
      {fault === '' ? (
        <QrScanner
          onCode={(data) => _onBarCodeRead?.({ type: codeType, data })}
          onFailure={() => setFault(I18n.t('common.cameraFailed'))}
          style={styles.camera}
          {...camera}
        >
          <View style={styles.over}>
            <View style={[styles.frame, { width: frameSize, height: frameSize }]} />
            <Text style={styles.tip}>{desc}</Text>
          </View>
        </QrScanner>
      ) : null}
      {fault ? (
        <Text role="alert" style={styles.tip}>
          {fault}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  ground: {
    maxWidth: '100%',
    maxHeight: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.text3,
  },
  camera: { width: '100%', height: '100%' },
  over: {
    ...fill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.l,
    pointerEvents: 'none',
  },
  frame: { borderWidth: 3, borderColor: Colors.white, borderRadius: radius.dialog },
  tip: {
    ...type.text,
    maxWidth: 300,
    paddingHorizontal: space.m,
    paddingVertical: space.s,
    borderRadius: radius.tile,
    overflow: 'hidden',
    color: Colors.white,
    backgroundColor: `${Colors.text0}99`,
    textAlign: 'center',
  },
});
