import { Children, isValidElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { radius, shadow, space, type } from '../theme';
import type { RowProps } from './Row';

type Props = {
  /** Over the card, in small grey type. */
  title?: string;
  /** Within the card, above the rows. */
  head?: ReactNode;
  /** Under the card: what the rows do. */
  note?: string;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Rows of which one is chosen belong together also for who can't see the card. */
const isChoice = (child: ReactNode) =>
  isValidElement<RowProps>(child) && child.props.chosen !== undefined && !child.props.several;

/** A card of rows, with a hairline between each two. */
export function Rows({ title, head, note, style, children }: Props) {
  const group = Children.toArray(children).some(isChoice) && ({ role: 'radiogroup', 'aria-label': title } as const);
  return (
    <View style={style}>
      {title ? (
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
      ) : null}
      <View style={styles.card}>
        {head ? <View style={styles.head}>{head}</View> : null}
        <View style={styles.clip}>
          <View {...group} style={styles.lift}>
            {children}
          </View>
        </View>
      </View>
      {note ? <Text style={styles.note}>{note}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { ...type.label, color: Colors.text2, marginBottom: space.s, marginLeft: space.xs },
  card: { borderRadius: radius.card, backgroundColor: Colors.bg3, ...shadow.card },
  head: { padding: space.l, paddingBottom: space.s },
  // Each row draws the hairline above itself; the first one's is cut off here.
  clip: { overflow: 'hidden', borderRadius: radius.card },
  lift: { marginTop: -StyleSheet.hairlineWidth },
  note: { ...type.note, marginTop: space.s, marginHorizontal: space.xs },
});
