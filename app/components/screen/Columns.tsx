import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PageWidth, useColumnWidth } from '../pageWidth';
import { space } from '../theme';

/**
 * Cards in two columns on a wide window, and one below the other on a phone. Each child is a column; its `Screen` is
 * `wide`.
 */
export function Columns({ children }: { children: ReactNode }) {
  const width = useColumnWidth();
  return (
    <PageWidth value={width}>
      <View style={[styles.cards, !!width && styles.beside]}>
        {Children.map(
          children,
          (column) => column && <View style={[styles.cards, !!width && styles.half]}>{column}</View>,
        )}
      </View>
    </PageWidth>
  );
}

const styles = StyleSheet.create({
  cards: { gap: space.m },
  beside: { flexDirection: 'row' },
  half: { flex: 1, minWidth: 0 },
});
