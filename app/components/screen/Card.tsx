import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { usePageWidth } from '../pageWidth';
import { fits, textWidth } from '../textWidth';
import { radius, shadow, space, type } from '../theme';

type Props = {
  title?: string;
  /** Beside the title: a badge. */
  badge?: ReactNode;
  /** At the right of the title: a unit or a count, or with `onMore` a link. */
  more?: ReactNode;
  onMore?: () => void;
  /** Makes the whole card one button. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/**
 * The head of a card: its title, and `more` beside it, or below it if both don't fit. With `onMore` the user can press
 * `more`.
 */
function CardHead({ title, badge, more, onMore }: Pick<Props, 'title' | 'badge' | 'more' | 'onMore'>) {
  const width = usePageWidth();
  const { fontScale } = useWindowDimensions();
  const sideWidth = typeof more === 'string' ? textWidth(more, type.text) + space.s + (onMore ? ARROW_SIZE - 6 : 0) : 0;
  // Both stand side by side if the title then fits on two lines. A Chinese one has to fit on one: it would break
  // anywhere.
  const lines = /\p{Script=Han}/u.test(title ?? '') ? 1 : 2;
  const titleWidth = (width - 4 * space.l) / fontScale - sideWidth;
  const isLong = !!sideWidth && !!title && !fits(title, titleWidth, lines, type.header);
  const side = (
    <>
      {typeof more === 'string' ? <Text style={styles.more}>{more}</Text> : more}
      {onMore ? <Iconfont name="youbian" size={ARROW_SIZE} color={Colors.text3} style={styles.arrow} /> : null}
    </>
  );
  return (
    <View style={[styles.head, isLong && styles.lines]}>
      <View style={[styles.names, isLong && styles.line]}>
        {title ? (
          <Text role="heading" numberOfLines={3} style={styles.title}>
            {title}
          </Text>
        ) : null}
        {badge}
      </View>
      {onMore ? (
        <Press onPress={onMore} reach={10} style={styles.side} aria-label={`${title ?? ''} ${more ?? ''}`.trim()}>
          {side}
        </Press>
      ) : (
        <View style={styles.side}>{side}</View>
      )}
    </View>
  );
}

const ARROW_SIZE = 20;

/**
 * A white box with a heading. With `onPress` the user can press the whole box. Each card of a screen is about one
 * thing.
 */
export function Card({ title, badge, more, onMore, onPress, style, children }: Props) {
  const content = (
    <>
      {title || badge || more ? <CardHead {...{ title, badge, more, onMore }} /> : null}
      {children}
    </>
  );
  const box = [styles.card, style];
  return onPress ? (
    <Press onPress={onPress} style={box} pressedStyle={styles.pressed}>
      {content}
    </Press>
  ) : (
    <View style={box}>{content}</View>
  );
}

const styles = StyleSheet.create({
  card: { padding: space.l, gap: space.m, borderRadius: radius.card, backgroundColor: Colors.bg3, ...shadow.card },
  pressed: { backgroundColor: Colors.primary01 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: 24 },
  lines: { flexWrap: 'wrap', rowGap: space.xs },
  line: { flexBasis: '100%' },
  names: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.s },
  title: { ...type.header, flexShrink: 1 },
  side: { flexDirection: 'row', alignItems: 'center' },
  more: { ...type.text, color: Colors.text2 },
  arrow: { marginRight: -6 },
});
