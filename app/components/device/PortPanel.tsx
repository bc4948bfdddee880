import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Port, type PortProps } from '../picture/Port';
import { space } from '../theme';

/** A port in its place, or null for the gap between two groups. */
export type PanelCell =
  (Omit<PortProps, 'size' | 'nameAbove' | 'onPress'> & { above?: ReactNode; disabled?: boolean }) | null;

type Props = {
  /** As on the device, first row on top. */
  rows: PanelCell[][];
  onPress?: (name: string) => void;
};

const FEW = 5;
const LARGE = 40;
/** With room for a name of four letters. */
const SMALL = 28;

/** A device's front panel. One that is wider than the screen moves sideways, its rows together. */
export function PortPanel({ rows, onPress }: Props) {
  const { width } = useWindowDimensions();
  const isSmall = rows.length > 1 || (rows[0]?.length ?? 0) > FEW;
  const size = isSmall ? Math.min(LARGE, Math.max(Math.floor((width - 60) / 10) - 4, SMALL)) : LARGE;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.panel}>
      <View style={styles.rows}>
        {rows.map((row, line) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows and gaps keep their places
          <View key={line} style={[styles.row, !isSmall && styles.wide]}>
            {row.map((cell, at) => {
              // biome-ignore lint/suspicious/noArrayIndexKey: as above
              if (!cell) return <View key={`gap ${at}`} style={styles.gap} />;
              const { above, disabled, ...port } = cell;
              return (
                // biome-ignore lint/suspicious/noArrayIndexKey: two sockets can share a number
                <View key={`port ${at}`} style={styles.cell}>
                  {above}
                  <Port
                    {...port}
                    size={size}
                    nameAbove={line === 0}
                    onPress={onPress && !disabled ? () => onPress(port.name) : undefined}
                  />
                </View>
              );
            })}
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  panel: { flexGrow: 1, justifyContent: 'center', paddingVertical: space.xs },
  rows: { gap: space.m },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 2 },
  wide: { gap: space.s },
  gap: { width: 10 },
  cell: { alignItems: 'center', gap: space.xs },
});
