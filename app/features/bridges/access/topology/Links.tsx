import { type ReactElement, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { whenVisible } from '#/components/kit/whenVisible';
import { space } from '#/components/theme';
import { linkPath, MAX_DRAWN_LINKS } from './linkPath';

type Far = { key: string; colour: string; row: ReactElement };

type Props = {
  /** The end at the left. */
  near: ReactNode;
  /** The other ends, each with the colour of its link. */
  far: Far[];
  /** Set if all ends have this width, and a picture at the top. The lines then lead from picture to picture. */
  faces?: { width: number; picture: number };
};

/** Used where the ends have no faces. */
export const LINES_WIDTH = 28;
const ROW_GAP = space.s;

/** From the edge of the near end. */
const TURN_DISTANCE = 12;

/** Returns the top of each row. The rows stand one below the other, in the middle of `height`. */
const topsOf = (rows: number[], height: number) => {
  let next = (height - rows.reduce((sum, row) => sum + row + ROW_GAP, -ROW_GAP)) / 2;
  return rows.map((row) => {
    const top = next;
    next += row + ROW_GAP;
    return top;
  });
};

/**
 * Draws a wireless bridge at the left (`near`), those that are linked with it at the right (`far`), and a line to each,
 * unless there are too many. `faces`: the size of the pictures, if each end is a picture with a name below it.
 */
export function Links({ near, far, faces }: Props) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  // Heights, not positions: browsers report no change if a row only moves.
  const [heights, setHeights] = useState<Record<string, number>>({});
  const heightOf = (key: string) => heights[key] ?? 0;
  const measure = (key: string, height: number) => setHeights((current) => ({ ...current, [key]: height }));
  const isTooMany = far.length > MAX_DRAWN_LINKS;
  const isMeasured = far.every(({ key }) => heights[key]) && !!heights.near;
  /** Returns where the line meets an end of this height. */
  const lineOffsetOf = (height: number) => (faces ? faces.picture / 2 : height / 2);
  /** From the edge of an end to its picture, where the lines begin and end. */
  const inset = faces ? (faces.width - faces.picture) / 2 : 0;
  const linesWidth = faces ? size.width - 2 * (faces.width - inset) : LINES_WIDTH;
  // The pictures of a pair stand side by side, however long the names are.
  const isPair = !!faces && far.length === 1;
  const rowOffsets = isPair
    ? [0]
    : topsOf(
        far.map(({ key }) => heightOf(key)),
        size.height,
      );
  const startOffset = (isPair ? 0 : (size.height - heightOf('near')) / 2) + lineOffsetOf(heightOf('near'));
  return (
    <View
      style={[styles.links, (isTooMany || isPair) && styles.top]}
      onLayout={whenVisible(({ width, height }) => setSize({ width, height }))}
    >
      <View onLayout={whenVisible(({ height }) => measure('near', height))}>{near}</View>
      <View style={faces ? styles.between : styles.lines}>
        <Svg
          width={Math.max(0, linesWidth)}
          height={size.height}
          style={[styles.drawing, { left: -inset }]}
          aria-hidden
        >
          {isTooMany || !isMeasured
            ? null
            : far.map(({ key, colour }, index) => (
                <Path
                  key={key}
                  d={linkPath(
                    startOffset,
                    (rowOffsets[index] ?? 0) + lineOffsetOf(heightOf(key)),
                    linesWidth,
                    inset + TURN_DISTANCE,
                  )}
                  stroke={colour}
                  strokeWidth={2}
                  fill="none"
                />
              ))}
        </Svg>
      </View>
      <View style={[styles.far, faces ? { width: faces.width } : styles.wide, isPair && styles.first]}>
        {far.map(({ key, row }) => (
          <View key={key} onLayout={whenVisible(({ height }) => measure(key, height))}>
            {row}
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  links: { flexDirection: 'row', alignItems: 'center' },
  top: { alignItems: 'flex-start' },
  lines: { width: LINES_WIDTH, alignSelf: 'stretch' },
  between: { flex: 1, alignSelf: 'stretch' },
  // Absolute, so that the drawing doesn't keep the old height when an end disappears.
  drawing: { position: 'absolute', top: 0 },
  far: { alignSelf: 'stretch', justifyContent: 'center', gap: ROW_GAP },
  wide: { flex: 1, minWidth: 0 },
  first: { justifyContent: 'flex-start' },
});
