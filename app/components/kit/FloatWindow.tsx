import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { fill } from '../theme';

/** Holds an overlay's content. The screen beside it can still be pressed. */
export const FloatWindow = ({ children }: { children?: ReactNode }) => <View style={styles.window}>{children}</View>;

const styles = StyleSheet.create({ window: { ...fill, pointerEvents: 'box-none' } });
