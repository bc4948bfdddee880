import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';

/**
 * Hides its children until the devices above them are drawn (`isDrawn`), which would push them down. They read their
 * data meanwhile.
 */
export const BelowDrawing = ({ isDrawn, children }: { isDrawn: boolean; children: ReactNode }) => (
  <View style={[styles.cards, !isDrawn && styles.hidden]}>{children}</View>
);

const styles = StyleSheet.create({ cards: { gap: space.m }, hidden: { display: 'none' } });
