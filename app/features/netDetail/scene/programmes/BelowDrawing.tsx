import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '#/components/theme';
import { useNetworkState } from '../../networkPage/networkState';
import type { DetailWidgetProps } from '../../widgets/DetailWidgetProps';

/**
 * Hides its children until the devices above them are drawn, which would push them down. They read their data
 * meanwhile.
 */
export function BelowDrawing({ network, fromNimbo, children }: DetailWidgetProps & { children: ReactNode }) {
  const { query, storedCounts } = useNetworkState(network, fromNimbo);
  // A page that is just opening hasn't begun to read.
  const isDrawn = !!storedCounts || !(query.isFetching || query.isPending);
  return <View style={[styles.cards, !isDrawn && styles.hidden]}>{children}</View>;
}

const styles = StyleSheet.create({ cards: { gap: space.m }, hidden: { display: 'none' } });
