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

type MarkProps = Pick<Props, 'text' | 'dot' | 'corner' | 'badgeStyle'> & { isAlone: boolean };

/** Draws a badge: a dot, a ribbon across the corner, or a count. A count of zero isn't shown. */
function Mark({ text, dot, corner, badgeStyle, isAlone }: MarkProps) {
  if (dot) return <View style={[styles.dot, isAlone && styles.alone, badgeStyle]} />;
  const label = (
    <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={styles.text}>
      {Number(text) > MAX_COUNT ? `${MAX_COUNT}+` : text}
    </Text>
  );
  if (corner) {
    return (
      <View style={styles.cornerClip}>
        <View style={[styles.corner, badgeStyle]}>{label}</View>
      </View>
    );
  }
  const isEmpty = text === undefined || text === '' || text === 0;
  return isEmpty ? null : <View style={[styles.textDom, isAlone && styles.alone, badgeStyle]}>{label}</View>;
}

/** A count or a word on the corner of its child; without a child it stands by itself. */
export const Badge = ({ style, children, ...mark }: Props) => (
  <View style={[styles.wrap, style]}>
    {children}
    <Mark {...mark} isAlone={!children} />
  </View>
);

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
