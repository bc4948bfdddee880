import { CameraView, scanFromURLAsync } from 'expo-camera';
import { useState } from 'react';
import { Platform, StyleSheet } from 'react-native';
import type { QrScannerProps } from './types';

export type * from './types';

/** The text of the QR code in a picture, null when there is none. */
export const readQrFromPicture = async (uri: string): Promise<string | null> =>
  (await scanFromURLAsync(uri, ['qr']))[0]?.data ?? null;

/**
 * Newer iPhones can't focus on anything nearer than 20 cm. With this zoom they read the small code of a label from
 * there.
 */
const ZOOM = Platform.OS === 'ios' ? 0.14 : 0;

/** An iPhone's camera reports this, too, when it has started again by itself. */
const STARTED_AGAIN = 'Camera session was reset';

/**
 * Shows the camera's picture and calls `onCode` with the text of each QR code in view. `paused`: switches the camera
 * off. `torch`: switches the phone's light on. `children` are drawn over the picture.
 */
export function QrScanner({ onCode, onFailure, paused = false, torch = false, style, children }: QrScannerProps) {
  /** An iPhone resets the zoom when its camera starts. */
  const [isReady, setReady] = useState(false);
  return (
    <>
      <CameraView
        style={[StyleSheet.absoluteFill, style]}
        // Otherwise an iPhone's camera stays on below the page that a code has opened.
        active={!paused}
        enableTorch={torch}
        zoom={isReady && !paused ? ZOOM : 0}
        onCameraReady={() => setReady(true)}
        onMountError={({ message }) => message !== STARTED_AGAIN && onFailure?.()}
        barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
        onBarcodeScanned={paused ? undefined : ({ data }) => onCode(data)}
      />
      {children}
    </>
  );
}
