import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type QrScannerProps = {
  /** Called for every code seen; the same code may come again and again while it is in view. */
  onCode: (text: string) => void;
  /** No codes are reported meanwhile. */
  paused?: boolean;
  torch?: boolean;
  style?: StyleProp<ViewStyle>;
  /** What is drawn over the picture. */
  children?: ReactNode;
};
