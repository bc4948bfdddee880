import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { fill } from '../theme';

/** Holds its children above all screens, as the content of an overlay. What lies beside them can still be pressed. */
export const FloatWindow = ({ children }: { children?: ReactNode }) => <View style={styles.window}>{children}</View>;

const styles = StyleSheet.create({ window: { ...fill, pointerEvents: 'box-none' } });
