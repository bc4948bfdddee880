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

/** One end of a link over the air, and at its right all others, with a line to each. */
export function Links({ near, far, run }: Props) {
  const [height, setHeight] = useState(0);
  const [middles, setMiddles] = useState<Record<string, number>>({});
  const lines = far.length > MOST_LINKS ? [] : far;
  return (
    <View
      style={[styles.links, !lines.length && styles.many]}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
    >
      {near}
      <Svg width={WIDTH} height={height} aria-hidden>
        {lines.map(({ key, colour }) => {
          const middle = middles[key];
          return middle === undefined ? null : (
            <Path key={key} d={linkPath(height / 2, middle, WIDTH, run)} stroke={colour} strokeWidth={2} fill="none" />
          );
        })}
      </Svg>
      <View style={styles.far}>
        {far.map(({ key, row }) => (
          <View
            key={key}
            onLayout={({ nativeEvent: { layout } }) =>
              setMiddles((now) => ({ ...now, [key]: layout.y + layout.height / 2 }))
            }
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
  // As high as the whole, so that its rows are measured from the top.
  far: { flex: 1, minWidth: 0, alignSelf: 'stretch', justifyContent: 'center', gap: space.s },
});
