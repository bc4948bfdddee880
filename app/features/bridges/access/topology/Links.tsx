import { type ReactElement, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { space } from '#/components/theme';
import { linkPath, MOST_LINKS } from './linkPath';

type Far = { key: string; colour: string; row: ReactElement };

type Props = {
  /** What stands at the left. */
  near: ReactNode;
  /** The other ends, each with the colour of its link. */
  far: Far[];
  /** How far from the left the lines turn. */
  run?: number;
};

const WIDTH = 28;
const GAP = space.s;

/** Where the middles of rows lie that stand one below the other in the middle of `height`. */
const middlesOf = (rows: number[], height: number) => {
  let top = (height - rows.reduce((sum, row) => sum + row + GAP, -GAP)) / 2;
  return rows.map((row) => {
    const middle = top + row / 2;
    top += row + GAP;
    return middle;
  });
};

/** One end of a link over the air, and at its right all others, with a line to each. */
export function Links({ near, far, run }: Props) {
  const [height, setHeight] = useState(0);
  // A row that only moves, as another one goes, reports nothing in a browser.
  const [heights, setHeights] = useState<Record<string, number>>({});
  const isMany = far.length > MOST_LINKS;
  const isMeasured = far.every(({ key }) => heights[key]);
  const middles = middlesOf(
    far.map(({ key }) => heights[key] ?? 0),
    height,
  );
  return (
    <View
      style={[styles.links, isMany && styles.many]}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
    >
      {near}
      <View style={styles.lines}>
        <Svg width={WIDTH} height={height} style={styles.drawing} aria-hidden>
          {isMany || !isMeasured
            ? null
            : far.map(({ key, colour }, at) => (
                <Path
                  key={key}
                  d={linkPath(height / 2, middles[at] ?? 0, WIDTH, run)}
                  stroke={colour}
                  strokeWidth={2}
                  fill="none"
                />
              ))}
        </Svg>
      </View>
      <View style={styles.far}>
        {far.map(({ key, row }) => (
          <View
            key={key}
            onLayout={({ nativeEvent: { layout } }) => setHeights((now) => ({ ...now, [key]: layout.height }))}
          >
            {row}
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  links: { flexDirection: 'row', alignItems: 'center' },
  many: { alignItems: 'flex-start' },
  lines: { width: WIDTH, alignSelf: 'stretch' },
  // Drawn over it, so that the whole gets lower again when an end has gone.
  drawing: { position: 'absolute', top: 0, left: 0 },
  far: { flex: 1, minWidth: 0, alignSelf: 'stretch', justifyContent: 'center', gap: GAP },
});
