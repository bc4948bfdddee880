import { type ReactNode, useMemo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { hairline, size, space, type, unusable } from '../theme';
import { FieldContext } from './fieldContext';

export type RowProps = {
  title: ReactNode;
  /** One or two lines under the title. */
  note?: ReactNode;
  icon?: IconName | (string & {});
  iconColor?: string;
  /** What is set now. */
  value?: ReactNode;
  /** In place of the value: a control or a badge. */
  right?: ReactNode;
  onPress?: () => void;
  /** False: pressing leads nowhere further, so there is no arrow. */
  arrow?: boolean;
  /** One of several to choose from, and whether it is chosen. */
  chosen?: boolean;
  /** Chosen beside others, or instead of them. */
  several?: boolean;
  danger?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** One line of a `Rows` card. */
export function Row({
  title,
  note,
  icon,
  iconColor = Colors.text2,
  value,
  right,
  onPress,
  arrow = !!onPress,
  chosen,
  several,
  danger,
  disabled,
  style,
}: RowProps) {
  const choice = chosen !== undefined;
  const named = useMemo(() => ({ label: typeof title === 'string' ? title : undefined }), [title]);
  const content = (
    <View style={[styles.line, disabled && unusable]}>
      {choice && several ? (
        <Iconfont
          name={chosen ? 'checkbox-marked' : 'checkbox-blank-outline'}
          color={chosen ? Colors.primary5 : Colors.text3}
        />
      ) : null}
      {icon ? <Iconfont name={icon} color={danger ? Colors.danger5 : iconColor} /> : null}
      <View style={styles.names}>
        {typeof title === 'string' ? <Text style={danger ? styles.danger : type.row}>{title}</Text> : title}
        {typeof note === 'string' ? <Text style={type.note}>{note}</Text> : note}
      </View>
      <FieldContext.Provider value={named}>
        {typeof value === 'string' || typeof value === 'number' ? (
          <Text style={styles.value} numberOfLines={2}>
            {value}
          </Text>
        ) : (
          value
        )}
        {right}
      </FieldContext.Provider>
      {choice && !several ? (
        <Iconfont name="dagou" color={chosen ? Colors.primary5 : 'transparent'} />
      ) : arrow && !choice ? (
        <Iconfont name="youbian" size={22} color={Colors.text3} style={styles.arrow} />
      ) : null}
    </View>
  );
  if (!onPress) return <View style={[styles.row, style]}>{content}</View>;
  return (
    <Press
      onPress={onPress}
      disabled={disabled}
      role={choice ? (several ? 'checkbox' : 'radio') : 'button'}
      aria-checked={chosen}
      style={[styles.row, style]}
      pressedStyle={styles.pressed}
    >
      {content}
    </Press>
  );
}

const styles = StyleSheet.create({
  // The card cuts off what reaches beyond it.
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
  names: { flex: 1, gap: 1 },
  danger: { ...type.row, color: Colors.danger5 },
  value: { ...type.row, color: Colors.text2, flexShrink: 1, textAlign: 'right', maxWidth: '60%' },
  arrow: { marginLeft: -4, marginRight: -6 },
});
