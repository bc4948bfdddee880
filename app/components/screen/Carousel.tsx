import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { useIsInFront } from '#/core/inFront';
import { space } from '../theme';
import { Pager } from './Pager';

const TURN_MS = 4000;

type Props = {
  width: number;
  height: number;
  /** Of the dot for the picture in sight. */
  nowStyle?: ViewStyle;
  /** Of all dots together. */
  dotsStyle?: ViewStyle;
  children: ReactNode[];
};

/**
 * Shows one picture after the other while its screen is in front, with a dot for each. The user can swipe to another
 * one.
 */
export function Carousel({ width, height, nowStyle = styles.now, dotsStyle, children }: Props) {
  const [page, setPage] = useState(0);
  const inSight = useIsInFront();
  const count = children.length;
  useEffect(() => {
    if (!inSight || count < 2) return;
    const timer = setTimeout(() => setPage((page + 1) % count), TURN_MS);
    return () => clearTimeout(timer);
  }, [page, inSight, count]);
  return (
    <View>
      <Pager width={width} page={page} onPage={setPage} style={{ width, height, flexGrow: 0 }}>
        {children}
      </Pager>
      {count > 1 ? (
        <View style={[styles.dots, dotsStyle]}>
          {children.map((_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
            <View key={index} style={[styles.dot, index === page && nowStyle]} />
          ))}
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  dots: { position: 'absolute', bottom: 2, alignSelf: 'center', flexDirection: 'row', gap: space.xs },
  dot: { width: 8, height: 2, borderRadius: 1, backgroundColor: Colors.text3 },
  now: { backgroundColor: Colors.white },
});
