import { CameraView, scanFromURLAsync } from 'expo-camera';
import { StyleSheet } from 'react-native';
import type { QrScannerProps } from './types';

export type * from './types';

/** The text of the QR code in a picture, null when there is none. */
export const readQrFromPicture = async (uri: string): Promise<string | null> =>
  (await scanFromURLAsync(uri, ['qr']))[0]?.data ?? null;

export function QrScanner({ onCode, paused = false, torch = false, style, children }: QrScannerProps) {
  return (
    <>
      <CameraView
        style={[StyleSheet.absoluteFill, style]}
        enableTorch={torch}
        barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
        onBarcodeScanned={paused ? undefined : ({ data }) => onCode(data)}
      />
      {children}
    </>
  );
}
