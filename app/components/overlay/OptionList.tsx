import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { hairline, size, space, type, unusable } from '../theme';

export type Option = {
  key: string | number;
  label: string;
  /** A second line under the label. */
  note?: string;
  /** Beside the label. */
  badge?: ReactNode;
  icon?: string;
  danger?: boolean;
  disabled?: boolean;
  onPress: () => void;
};

type Props = { title?: string; message?: string; options: Option[]; cancel?: { label: string; onPress: () => void } };

/**
 * Lists what the user can choose on a sheet, each option with what its press does. The cancel button stands apart from
 * them.
 */
export const OptionList = ({ title, message, options, cancel }: Props) => (
  <>
    {title || message ? (
      <View style={styles.head}>
        {title ? <Text style={type.header}>{title}</Text> : null}
        {message ? <Text style={type.note}>{message}</Text> : null}
      </View>
    ) : null}
    <ScrollView role="menu" style={styles.list} bounces={false}>
      {options.map(({ key, label, note, badge, icon, danger, disabled, onPress }, index) => {
        const color = danger ? Colors.danger5 : Colors.text1;
        return (
          <Press
            key={key}
            role="menuitem"
            disabled={disabled}
            onPress={onPress}
            style={[styles.option, disabled && unusable]}
            pressedStyle={styles.pressed}
          >
            <View style={[styles.line, !index && !title && !message && styles.first]}>
              {icon ? <Iconfont name={icon} color={danger ? color : Colors.text2} /> : null}
              <View style={styles.words}>
                <Text style={[type.row, { color }]}>{label}</Text>
                {note ? <Text style={type.note}>{note}</Text> : null}
              </View>
              {badge ? <View>{badge}</View> : null}
            </View>
          </Press>
        );
      })}
    </ScrollView>
    {cancel ? (
      <View style={styles.foot}>
        <Button onPress={cancel.onPress}>{cancel.label}</Button>
      </View>
    ) : null}
  </>
);

const styles = StyleSheet.create({
  head: { gap: 2, padding: space.l },
  list: { flexGrow: 0, flexShrink: 1 },
  option: { paddingHorizontal: space.l },
  pressed: { backgroundColor: Colors.bg1 },
  line: { ...hairline, flexDirection: 'row', alignItems: 'center', gap: space.m, minHeight: size.row + 4 },
  first: { borderTopWidth: 0 },
  words: { flexShrink: 1 },
  foot: { padding: space.l },
});
