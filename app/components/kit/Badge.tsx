import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';

type Props = {
  text?: string | number;
  /** A plain dot instead of the text. */
  dot?: boolean;
  /** A ribbon over the corner; made for a child 50 wide. */
  corner?: boolean;
  style?: StyleProp<ViewStyle>;
  badgeStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const MAX_COUNT = 99;

/** A count or a word on the corner of its child; without a child it stands by itself. */
export function Badge({ text, dot, corner, style, badgeStyle, children }: Props) {
  const shown = Number(text) > MAX_COUNT ? `${MAX_COUNT}+` : text;
  const alone = !children;
  let mark: ReactNode = null;
  if (dot) mark = <View style={[styles.dot, alone && styles.alone, badgeStyle]} />;
  else if (corner) {
    mark = (
      <View style={styles.cornerClip}>
        <View style={[styles.corner, badgeStyle]}>
          <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={styles.text}>
            {shown}
          </Text>
        </View>
      </View>
    );
  } else if (shown !== undefined && shown !== '' && shown !== 0) {
    mark = (
      <View style={[styles.textDom, alone && styles.alone, badgeStyle]}>
        <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={styles.text}>
          {shown}
        </Text>
      </View>
    );
  }
  return (
    <View style={[styles.wrap, style]}>
      {children}
      {mark}
    </View>
  );
}

const styles = StyleSheet.create({
  wrap: { alignSelf: 'flex-start' },
  alone: { position: 'relative', top: 0, right: 0 },
  textDom: {
    position: 'absolute',
    top: -8,
    right: -10,
    minWidth: 18,
    maxWidth: 40,
    alignItems: 'center',
    paddingVertical: 1,
    paddingHorizontal: 5,
    borderRadius: 9,
    backgroundColor: Colors.danger5,
  },
  text: { fontSize: 12, lineHeight: 16, fontWeight: '600', color: Colors.bg3 },
  dot: {
    position: 'absolute',
    top: -4,
    right: -4,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: Colors.danger5,
  },
  cornerClip: { position: 'absolute', top: 0, right: 0, width: 50, height: 50, overflow: 'hidden' },
  corner: {
    position: 'absolute',
    top: 6,
    right: -18,
    width: 68,
    alignItems: 'center',
    backgroundColor: Colors.danger5,
    transform: [{ rotate: '45deg' }],
  },
});
