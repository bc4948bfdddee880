import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { whenVisible } from '../kit/whenVisible';
import { Port, type PortProps } from '../picture/Port';
import { radius, shadow, space } from '../theme';

/** A port in its place, or null for the gap between two groups. */
export type PanelCell =
  (Omit<PortProps, 'size' | 'nameAbove' | 'onPress'> & { above?: ReactNode; disabled?: boolean }) | null;

type Props = {
  /** As on the device, first row on top. */
  rows: PanelCell[][];
  onPress?: (name: string) => void;
};

const MAX_LARGE_PORTS = 5;
const LARGE_PORT_SIZE = 40;
/** A name of four letters fits below. */
const MIN_PORT_SIZE = 26;
const GAP = 10;
const PAGE_AND_CARD_PADDING = 4 * space.l;

/** Returns the port size at which the whole row is visible, or the least one. */
const sizeFor = (row: PanelCell[], room: number) => {
  const portCount = row.filter(Boolean).length;
  const gaps = (row.length - portCount) * GAP;
  const fittingSize = Math.floor((room - gaps) / portCount) - 4;
  return Math.min(LARGE_PORT_SIZE, Math.max(fittingSize, MIN_PORT_SIZE));
};

type RowProps = Pick<Props, 'onPress'> & { cells: PanelCell[]; size: number; isFirst: boolean; isSmall: boolean };

/**
 * Shows one row of the ports on a device's front, with gaps where there are none. The first row has the ports' names
 * above.
 */
const PanelRow = ({ cells, size, isFirst, isSmall, onPress }: RowProps) => (
  <View style={[styles.row, !isSmall && styles.spaced]}>
    {cells.map((cell, index) => {
      // biome-ignore lint/suspicious/noArrayIndexKey: gaps keep their places
      if (!cell) return <View key={`gap ${index}`} style={styles.gap} />;
      const { above, disabled, ...port } = cell;
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: two sockets can share a number
        <View key={`port ${index}`} style={styles.cell}>
          {above}
          <Port
            {...port}
            size={size}
            nameAbove={isFirst}
            onPress={onPress && !disabled ? () => onPress(port.name) : undefined}
          />
        </View>
      );
    })}
  </View>
);

/**
 * Shows the ports on a device's front as they are arranged there. The user can press them. A panel that is wider than
 * the screen scrolls sideways, with an arrow at each end that hides ports.
 */
export function PortPanel({ rows, onPress }: Props) {
  const { width } = useWindowDimensions();
  const panel = useRef<ScrollView>(null);
  const [room, setRoom] = useState(width - PAGE_AND_CARD_PADDING);
  const [contentWidth, setContentWidth] = useState(0);
  const [scrolledBy, setScrolledBy] = useState(0);
  const isSmall = rows.length > 1 || (rows[0]?.length ?? 0) > MAX_LARGE_PORTS;
  const size = isSmall ? Math.min(...rows.map((row) => sizeFor(row, room))) : LARGE_PORT_SIZE;
  const hiddenBefore = scrolledBy;
  const hiddenAfter = contentWidth - room - scrolledBy;
  const arrow = (isBefore: boolean) => (
    // Keyboards and screen readers don't need it: they bring each port into view.
    <Press
      aria-hidden
      tabIndex={-1}
      reach={8}
      onPress={() => panel.current?.scrollTo({ x: scrolledBy + (isBefore ? -1 : 1) * (room - LARGE_PORT_SIZE) })}
      style={[styles.arrow, isBefore ? styles.before : styles.after]}
    >
      <Iconfont name={isBefore ? 'zuoxiang' : 'youjiantou02'} size={20} color={Colors.primary5} />
    </Press>
  );
  return (
    <View>
      <ScrollView
        ref={panel}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.panel}
        onLayout={whenVisible((layout) => setRoom(layout.width))}
        onContentSizeChange={(newWidth) => newWidth && setContentWidth(newWidth)}
        // With a longer interval, Android doesn't report where the scrolling has stopped.
        scrollEventThrottle={16}
        // Rounded, so that the panel isn't drawn again for every point that it moves.
        onScroll={({ nativeEvent }) => setScrolledBy(Math.round(nativeEvent.contentOffset.x / GAP) * GAP)}
      >
        <View style={styles.rows}>
          {rows.map((cells, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows keep their places
            <PanelRow key={index} cells={cells} isFirst={index === 0} {...{ size, isSmall, onPress }} />
          ))}
        </View>
      </ScrollView>
      {hiddenBefore > GAP ? arrow(true) : null}
      {hiddenAfter > GAP ? arrow(false) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { flexGrow: 1, justifyContent: 'center', paddingVertical: space.xs },
  rows: { gap: space.m },
  row: { flexDirection: 'row', alignItems: 'flex-end' },
  spaced: { gap: space.s },
  gap: { width: GAP },
  cell: { alignItems: 'center', gap: space.xs },
  arrow: {
    position: 'absolute',
    top: '50%',
    width: 28,
    height: 28,
    marginTop: -14,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: Colors.bg3,
    ...shadow.raised,
  },
  before: { left: -space.s },
  after: { right: -space.s },
});
