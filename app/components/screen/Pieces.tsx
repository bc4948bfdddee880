import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { type } from '../theme';

/** Short facts, one after the other, with a dot between those that share a line. */
export const Pieces = ({ pieces }: { pieces: ReactNode[] }) => (
  <View style={styles.clip}>
    <View style={styles.line}>
      {pieces.map((piece, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a piece keeps its place
        <View key={index} style={styles.piece}>
          <View style={styles.dot} />
          <Text style={[type.note, styles.text]}>{piece}</Text>
        </View>
      ))}
    </View>
  </View>
);

const DOT_SIZE = 2;
const DOT_SPACE = 10;

const styles = StyleSheet.create({
  // Cuts off the dots that would begin a line.
  clip: { overflow: 'hidden' },
  line: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: -DOT_SPACE },
  piece: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  dot: {
    width: DOT_SIZE,
    height: DOT_SIZE,
    marginHorizontal: (DOT_SPACE - DOT_SIZE) / 2,
    borderRadius: DOT_SIZE / 2,
    backgroundColor: Colors.text2,
  },
  text: { flexShrink: 1 },
});
