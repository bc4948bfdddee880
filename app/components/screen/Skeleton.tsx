import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { nativeDriver } from '../overlay/motion';
import { radius, size, space } from '../theme';
import { Card } from './Card';

type Props = {
  rows?: number;
  /** Rows with a picture, plain rows, the fields of a form, or one block such as a chart. */
  kind?: 'list' | 'rows' | 'form' | 'block';
  /** Without a card of its own. */
  bare?: boolean;
};

const widths = ['62%', '48%', '55%', '40%'] as const;

/** The grey shape of content that is loading. */
export function Skeleton({ rows = 3, kind = 'list', bare }: Props) {
  const [pulse] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fadeTo = (toValue: number) =>
      Animated.timing(pulse, { toValue, duration: 800, useNativeDriver: nativeDriver });
    const motion = Animated.loop(Animated.sequence([fadeTo(0.5), fadeTo(1)]));
    motion.start();
    return () => motion.stop();
  }, [pulse]);
  const shape = (
    <Animated.View role="status" aria-label={I18n.t('Common.loading')} style={[styles.rows, { opacity: pulse }]}>
      {kind === 'block' ? (
        <View style={styles.block} />
      ) : (
        Array.from({ length: rows }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
          <View key={index} style={[styles.row, kind === 'form' && styles.field]}>
            {kind === 'list' ? <View style={styles.tile} /> : null}
            <View style={styles.lines}>
              <View style={[styles.line, { width: kind === 'form' ? 96 : widths[index % widths.length] }]} />
              {kind === 'list' ? (
                <View style={[styles.second, { width: widths[(index + 3) % widths.length] }]} />
              ) : null}
              {kind === 'form' ? <View style={styles.input} /> : null}
            </View>
          </View>
        ))
      )}
    </Animated.View>
  );
  return bare ? shape : <Card>{shape}</Card>;
}

const styles = StyleSheet.create({
  rows: { gap: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m, minHeight: 28 },
  tile: { width: 40, height: 40, borderRadius: 10, backgroundColor: Colors.line2 },
  lines: { flex: 1, gap: space.s },
  line: { height: 14, borderRadius: 7, backgroundColor: Colors.line2 },
  second: { height: 10, borderRadius: 5, backgroundColor: Colors.line2 },
  field: { minHeight: size.input + 22 },
  input: { height: size.input, borderWidth: 1, borderColor: Colors.line2, borderRadius: radius.input },
  block: { height: 140, borderRadius: 12, backgroundColor: Colors.line2 },
});
