import { Children, isValidElement, type ReactElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { radius, shadow, space, type } from '../theme';
import type { RowProps } from './Row';
import { RowsTitle } from './RowsTitle';

type Props = {
  title?: string;
  /** Within the card, above the rows. */
  head?: ReactNode;
  /** Under the card: what the rows do. */
  note?: string;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const choiceOf = (children: ReactNode) =>
  Children.toArray(children).find((child) => isValidElement<RowProps>(child) && child.props.chosen !== undefined) as
    | ReactElement<RowProps>
    | undefined;

/**
 * A card of `Row`s with a title above and a note below. If the user chooses one of the rows, screen readers treat them
 * as one choice.
 */
export function Rows({ title, head, note, style, children }: Props) {
  const choice = choiceOf(children);
  // Tells screen readers that the rows are one choice.
  const group = choice && !choice.props.several && ({ role: 'radiogroup', 'aria-label': title } as const);
  return (
    <View style={style}>
      <View style={styles.card}>
        {title ? <RowsTitle text={title} isField={!!choice} /> : null}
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
  card: { borderRadius: radius.card, backgroundColor: Colors.bg3, ...shadow.card },
  head: { padding: space.l, paddingBottom: space.s },
  // Each row draws the hairline above itself; the first one's is cut off here.
  clip: { overflow: 'hidden', borderRadius: radius.card },
  lift: { marginTop: -StyleSheet.hairlineWidth },
  note: { ...type.note, marginTop: space.s, marginHorizontal: space.xs },
});
