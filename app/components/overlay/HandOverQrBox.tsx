import { StyleSheet, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { Colors } from '#/core/constants/Colors';
import { Button } from '../kit/Button';
import { space } from '../theme';
import { ModalSheet } from './ModalSheet';
import { SheetHead } from './SheetHead';
import type { SurfacePosition } from './Surface';

type Props = {
  visible: boolean;
  headTitle?: string;
  /** The code's content. */
  qrcodeUrl?: string;
  sureText: string;
  isSureCallBack?: () => void;
  closeCallBack?: () => void;
  backdropPressToClose?: boolean;
  mbPosition?: SurfacePosition;
  coverScreen?: boolean;
};

/** Shows a QR code, which the person who takes something over scans with his phone, and a button to go on. */
export const HandOverQrBox = ({
  visible,
  headTitle,
  qrcodeUrl,
  sureText,
  isSureCallBack,
  closeCallBack,
  backdropPressToClose = false,
  mbPosition,
  coverScreen,
}: Props) => (
  <ModalSheet
    isOpen={visible}
    position={mbPosition}
    coverScreen={coverScreen}
    backdropPressToClose={backdropPressToClose}
    onDismiss={closeCallBack}
    label={headTitle}
  >
    {(close) => (
      <>
        <SheetHead title={headTitle} onClose={close} />
        <View accessible role="img" aria-label={headTitle} style={styles.code}>
          {qrcodeUrl ? <QRCode value={qrcodeUrl} size={208} color={Colors.text0} backgroundColor={Colors.bg3} /> : null}
        </View>
        <View style={styles.foot}>
          <Button type="primary" onPress={() => isSureCallBack?.()}>
            {sureText}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({
  code: { alignItems: 'center', justifyContent: 'center', minHeight: 208, paddingVertical: space.s },
  foot: { padding: 20 },
});
