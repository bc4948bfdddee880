import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type QrScannerProps = {
  /** Called for every code in view, again and again while it stays there. */
  onCode: (text: string) => void;
  /** Called if the camera can't be started. */
  onFailure?: () => void;
  /** Reports no codes while true. */
  paused?: boolean;
  torch?: boolean;
  style?: StyleProp<ViewStyle>;
  /** What is drawn over the picture. */
  children?: ReactNode;
};
