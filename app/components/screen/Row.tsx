import { type ReactNode, useMemo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { hairline, lettersOf, size, space, type, unusable } from '../theme';
import { FieldContext, useIsFixed } from './fieldContext';

export type RowProps = {
  title: ReactNode;
  /** The text under the title. */
  note?: ReactNode;
  icon?: IconName | (string & {});
  iconColor?: string;
  /** What is set now. */
  value?: ReactNode;
  /** In place of the value: a badge or a mark. */
  right?: ReactNode;
  /** At the row's end. Pressing it doesn't call `onPress`. */
  control?: ReactNode;
  onPress?: () => void;
  /** False: there is no arrow, because pressing opens no other screen. */
  arrow?: boolean;
  /** For a row that unfolds what is below it: whether that is shown. */
  unfolded?: boolean;
  /** For a choice: whether the row is chosen. */
  chosen?: boolean;
  /** Several rows can be chosen. */
  several?: boolean;
  /** Shows a ring before the title, for a list in which nothing is chosen at first. */
  ring?: boolean;
  danger?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Of the part within the row's margins, with the hairline above it. */
  lineStyle?: StyleProp<ViewStyle>;
};

/** A short value stays beside the title, however long that is. */
const MAX_SHORT_VALUE = 10;

type MarkProps = Pick<RowProps, 'chosen' | 'several' | 'ring'>;

/** The box or ring before the title. The rows of a list in which something is always chosen have none. */
const MarkBefore = ({ chosen, several, ring }: MarkProps) => {
  if (chosen === undefined || (!several && !ring)) return null;
  const [chosenIcon, otherIcon] = several
    ? (['checkbox-marked', 'checkbox-blank-outline'] as const)
    : (['radiobox-marked', 'radiobox-blank'] as const);
  return <Iconfont name={chosen ? chosenIcon : otherIcon} color={chosen ? Colors.primary5 : Colors.text3} />;
};

/** The tick of a chosen row, or the arrow of a row that opens another screen. */
const MarkAfter = ({ chosen, several, ring, arrow }: MarkProps & Pick<RowProps, 'arrow'>) => {
  if (chosen === undefined) {
    return arrow ? <Iconfont name="youbian" size={22} color={Colors.text3} style={styles.arrow} /> : null;
  }
  const hasMarkBefore = several || ring;
  return hasMarkBefore ? null : <Iconfont name="dagou" color={chosen ? Colors.primary5 : 'transparent'} />;
};

/**
 * One row of a list: a title with a note, a value, and what stands to the right. With `onPress` it can be pressed, with
 * `chosen` it is one of several choices, and a `control` beside it has presses of its own. A choice has a tick at its
 * end, or with `several` or `ring` a checkbox or radio button before its title.
 */
export function Row({
  title,
  note,
  icon,
  iconColor = Colors.text2,
  value,
  right,
  control,
  onPress,
  unfolded,
  arrow,
  chosen,
  several,
  ring,
  danger,
  disabled,
  style,
  lineStyle,
}: RowProps) {
  const isChoice = chosen !== undefined;
  const isFoldable = unfolded !== undefined;
  const isFixed = useIsFixed();
  const hasArrow = arrow ?? (!!onPress && !isFoldable && !isFixed);
  const fieldInfo = useMemo(() => ({ label: typeof title === 'string' ? title : undefined }), [title]);
  const isText = typeof value === 'string' || typeof value === 'number';
  const isLongValue = isText && lettersOf(`${value}`) > MAX_SHORT_VALUE;
  const content = (
    <>
      <MarkBefore {...{ chosen, several, ring }} />
      {icon ? <Iconfont name={icon} color={danger ? Colors.danger5 : iconColor} /> : null}
      <View style={[styles.words, isLongValue && styles.wrap]}>
        <View style={styles.names}>
          {typeof title === 'string' ? <Text style={danger ? styles.danger : type.row}>{title}</Text> : title}
          {typeof note === 'string' ? <Text style={type.note}>{note}</Text> : note}
        </View>
        {isText ? <Text style={styles.value}>{value}</Text> : value}
      </View>
      {right}
      {isFoldable ? <Iconfont name={unfolded ? 'shang' : 'xia'} size={22} color={Colors.text3} /> : null}
      <MarkAfter {...{ chosen, several, ring }} arrow={hasArrow} />
    </>
  );
  const line = [styles.line, (disabled || (isChoice && isFixed)) && unusable, lineStyle];
  const choiceRole = several ? 'checkbox' : 'radio';
  const press = {
    onPress,
    disabled,
    onlyShows: isFoldable,
    role: isChoice ? choiceRole : 'button',
    'aria-checked': chosen,
    'aria-expanded': unfolded,
  } as const;
  return (
    <FieldContext.Provider value={fieldInfo}>
      {onPress && !control ? (
        <Press {...press} style={[styles.row, style]} pressedStyle={styles.pressed}>
          <View style={line}>{content}</View>
        </Press>
      ) : (
        <View style={[styles.row, style]}>
          <View style={line}>
            {onPress ? (
              <Press {...press} style={styles.beside}>
                {content}
              </Press>
            ) : (
              content
            )}
            {control}
          </View>
        </View>
      )}
    </FieldContext.Provider>
  );
}

const styles = StyleSheet.create({
  // Draws the focus ring inside, because the card cuts off what is outside.
  row: { paddingHorizontal: space.l, outlineOffset: -2 },
  pressed: { backgroundColor: Colors.bg1 },
  line: {
    ...hairline,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    minHeight: size.row,
    paddingVertical: 10,
  },
  beside: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.m, minHeight: size.touch },
  words: { flex: 1, flexDirection: 'row', alignItems: 'center', columnGap: space.m },
  // A value that doesn't fit beside the title stands below it.
  wrap: { flexWrap: 'wrap' },
  names: { flexGrow: 1, flexShrink: 1, gap: 1 },
  danger: { ...type.row, color: Colors.danger5 },
  value: { ...type.row, color: Colors.text2, flexShrink: 0, maxWidth: '100%' },
  arrow: { marginLeft: -4, marginRight: -6 },
});
