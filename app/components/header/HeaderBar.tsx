import { isValidElement, type ReactNode } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { memoControl } from '../kit/memoControl';
import { Press } from '../kit/Press';
import { pageColumn } from '../pageWidth';
import { useInsets } from '../screen/useInsets';
import { size, space, type, unusable } from '../theme';

export type HeaderAction = {
  /** Shown if there is no icon. Screen readers always say it. */
  label: string;
  icon?: IconName | (string & {});
  onPress: () => void;
  disabled?: boolean;
  /** Puts a dot on the icon, for something new. */
  marked?: boolean;
};

export type HeaderOptions = {
  title: string;
  /** One line: what the screen belongs to, such as a device. If a change fails later, the message names it. */
  subtitle?: string;
  /** In place of a subtitle, if the title is the name already: how a network is managed, or what is listed. */
  note?: string;
  /** Actions or an element at the right end. */
  right?: HeaderAction | HeaderAction[] | ReactNode;
  /** Replaces the back arrow. */
  left?: HeaderAction | HeaderAction[] | ReactNode;
  /** What the arrow does instead of going back. */
  onBack?: () => void;
  /** No arrow: a tab's first screen, or one that must be finished. */
  noBack?: boolean;
  /** Set it if the `Screen` is `wide`. */
  wide?: boolean;
  style?: ViewStyle;
};

const isAction = (value: unknown): value is HeaderAction =>
  typeof value === 'object' && value !== null && !isValidElement(value) && 'onPress' in value;

const isActionList = (value: unknown): value is HeaderAction | HeaderAction[] =>
  isAction(value) || (Array.isArray(value) && value.every(isAction));

/** A button with an icon or a word. */
const Action = memoControl(({ label, icon, onPress, disabled, marked }: HeaderAction) => (
  <Press aria-label={label} disabled={disabled} onPress={onPress} style={[styles.action, disabled && unusable]}>
    {icon ? <Iconfont name={icon} color={Colors.text0} /> : <Text style={styles.word}>{label}</Text>}
    {marked ? <View style={styles.dot} /> : null}
  </Press>
));

const Actions = ({ entries }: { entries: HeaderAction[] }) =>
  entries.map((entry) => <Action key={entry.label} {...entry} />);

/** Draws a list of actions. Elements stay as they are. */
const drawnSide = (content: HeaderOptions['right']): ReactNode =>
  isActionList(content) ? <Actions entries={[content].flat()} /> : content;

/**
 * The head of every screen: a back button, the title, and the screen's own buttons. `left` replaces the back button,
 * and `noBack` removes it.
 */
export function HeaderBar({ title, subtitle, note, left, right, onBack, noBack, wide, style }: HeaderOptions) {
  const insets = useInsets();
  const secondLine = subtitle ?? note;
  const leftSide =
    left === undefined && !noBack && onBack ? (
      <Actions entries={[{ label: I18n.t('common.back'), icon: 'zuoxiang', onPress: onBack }]} />
    ) : (
      drawnSide(left)
    );
  return (
    <View style={[styles.bar, { paddingTop: insets.top }, style]}>
      <View style={[styles.line, pageColumn(wide)]}>
        {leftSide || <View style={styles.noBack} />}
        <View style={styles.names}>
          <Text role="heading" numberOfLines={secondLine ? 1 : 2} style={leftSide ? type.header : type.title}>
            {title}
          </Text>
          {secondLine ? (
            <Text numberOfLines={1} style={type.note}>
              {secondLine}
            </Text>
          ) : null}
        </View>
        {drawnSide(right)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { backgroundColor: Colors.bg3 },
  line: { flexDirection: 'row', alignItems: 'center', minHeight: size.header, paddingHorizontal: space.s },
  noBack: { width: space.s },
  names: { flex: 1, justifyContent: 'center' },
  action: { minWidth: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  word: { ...type.text, color: Colors.primary5, paddingHorizontal: space.s },
  dot: {
    position: 'absolute',
    top: 9,
    right: 9,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: Colors.danger5,
  },
});
