import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { APPEARING_MS, HIDDEN_MS } from './delays';

/** The browser runs this animation itself, even while the code is busy. */
export const Delayed = ({ children }: { children: ReactNode }) => <View style={styles.delayed}>{children}</View>;

const DURATION_MS = HIDDEN_MS + APPEARING_MS;

const styles = StyleSheet.create({
  delayed: {
    animationDuration: `${DURATION_MS}ms`,
    animationKeyframes: {
      '0%': { opacity: 0 },
      [`${(100 * HIDDEN_MS) / DURATION_MS}%`]: { opacity: 0 },
      '100%': { opacity: 1 },
    },
  } as ViewStyle,
});
