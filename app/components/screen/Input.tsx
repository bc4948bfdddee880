import { type ReactNode, type Ref, useContext, useRef, useState } from 'react';
import {
  Platform,
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { fieldBox, hintColor, noOutline, space, type } from '../theme';
import { FieldContext, LockContext, useControlState } from './fieldContext';

export type InputProps = Omit<TextInputProps, 'style'> & {
  ref?: Ref<TextInput>;
  icon?: IconName | (string & {});
  /** At the right end: "Mbps", a button. */
  unit?: ReactNode;
  /** A button that empties the field. */
  clear?: boolean;
  error?: boolean;
  /** A Wi-Fi's name, which devices know sign by sign: an iPhone makes its quotes curly. */
  isSsid?: boolean;
  /** The eye's work, when the owner keeps whether the text is hidden. */
  onToggleSecure?: () => void;
  eyeStyle?: StyleProp<ViewStyle>;
  /** Of the box around the text. */
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
};

/**
 * What the application reads has a point, where the keys of many countries offer only a comma. In a field that sets the
 * thousands of its value apart by commas, that is only the last sign.
 */
const withPoint = (text: string, value = '') =>
  value.includes(',') ? text.replace(/,$/, '.') : text.replace(/[,，。]/g, '.');

/** The zeros of keyboards that have digits of their own: Arabic, Persian, Hindi, Bengali, Thai, Burmese, Chinese. */
const ZEROS = [...'٠۰०০๐၀０'].map((zero) => zero.charCodeAt(0));

const withPlainDigits = (text: string) =>
  text.replace(/[^ -~]/g, (sign) => {
    const code = sign.charCodeAt(0);
    const zero = ZEROS.find((from) => code >= from && code < from + 10);
    return zero ? `${code - zero}` : sign;
  });

const NUMBER_KEYBOARDS: readonly (string | undefined)[] = ['decimal-pad', 'numeric', 'numbers-and-punctuation'];

/** A text field. Inside a `Field` it takes its name and its red border from there. */
export function Input({
  ref,
  icon,
  unit,
  clear,
  error,
  isSsid,
  onToggleSecure,
  eyeStyle,
  style,
  textStyle,
  secureTextEntry,
  onFocus,
  onBlur,
  onChangeText,
  editable = true,
  ...input
}: InputProps) {
  const field = useContext(FieldContext);
  const isLocked = useContext(LockContext);
  const [focused, setFocused] = useState(false);
  const [seen, setSeen] = useState(false);
  const [typed, setTyped] = useState<string>();
  const wrong = error || !!field.error;
  const state = useControlState(error);
  /** Also while its text is shown. */
  const secret = secureTextEntry !== undefined || !!onToggleSecure;
  const hidden = secureTextEntry && !seen;
  const isNumber = /-pad|^num/.test(input.keyboardType ?? '');
  // A name that has curly signs already keeps them.
  const straight = (text: string) =>
    isSsid && !/[‘’“”]/.test(input.value ?? '') ? text.replace(/[‘’]/g, "'").replace(/[“”]/g, '"') : text;
  // Keyboards put a blank behind the words that they suggest, and what is pasted often has one: nobody sees it or means it.
  const bare = (text: string) => (secret || input.multiline ? text : straight(text.trim()));
  const value = typed !== undefined && bare(typed) === input.value ? typed : input.value;
  /** What the field has now. Two keys may come before it is drawn again. */
  const held = useRef('');
  held.current = input.value ?? '';
  const change = (given: string) => {
    // A blank at the end of a password is meant when it was typed, and not when it was pasted.
    const before = held.current;
    held.current = given;
    const isTyped = given.slice(0, -1) === before || before.startsWith(given) || before !== before.trim();
    const text = secret && !isTyped ? given.trim() : isNumber ? withPlainDigits(given) : given;
    const read = NUMBER_KEYBOARDS.includes(input.keyboardType) ? withPoint(text, input.value) : text;
    setTyped(read);
    onChangeText?.(bare(read));
  };
  const eye = onToggleSecure || secureTextEntry;
  // Most of what is typed are names and accounts, which a phone would turn into words. Android corrects nothing unasked;
  // forbidden to, it may drop the suggestions with which Chinese is written.
  const isCorrected = input.autoCorrect ?? (input.multiline || input.autoCapitalize === 'sentences');
  const notCorrected = Platform.OS === 'android' && !secret ? undefined : false;
  const name = input.accessibilityLabel ?? field.label ?? input.placeholder;
  /** A page may have several fields with the same button. */
  const named = (does: string) => [I18n.t(does), name].filter(Boolean).join(', ');
  return (
    <View
      style={[
        styles.box,
        input.multiline && styles.tall,
        focused && styles.focused,
        wrong && (focused ? styles.wrongFocused : styles.wrong),
        !editable && styles.fixed,
        style,
      ]}
    >
      {icon ? <Iconfont name={icon} size={20} color={Colors.text3} /> : null}
      <TextInput
        ref={ref}
        aria-label={name}
        placeholderTextColor={hintColor}
        selectionColor={Colors.primary5}
        underlineColorAndroid="transparent"
        // React Native takes an Android's decimal point away with "none", should it hear that last.
        autoCapitalize={Platform.OS === 'android' && NUMBER_KEYBOARDS.includes(input.keyboardType) ? 'words' : 'none'}
        // Android otherwise offers the user's own account here, and keeps what is typed as the password of that.
        autoComplete={secret ? 'off' : undefined}
        {...state}
        {...input}
        autoCorrect={isCorrected || notCorrected}
        // On an iPhone other keys give curly quotes and long dashes, in a password as well.
        keyboardType={input.keyboardType ?? (secret ? 'ascii-capable' : 'default')}
        value={value}
        editable={editable && !isLocked}
        secureTextEntry={hidden}
        onChangeText={change}
        onFocus={(event) => {
          setFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          setTyped(undefined);
          onBlur?.(event);
        }}
        style={[styles.text, input.multiline && styles.lines, !editable && styles.fixedText, textStyle]}
      />
      {clear && editable && input.value ? (
        <Press reach={12} aria-label={named('components.clear')} onPress={() => onChangeText?.('')}>
          <Iconfont name="guanbi" size={20} color={Colors.text3} />
        </Press>
      ) : null}
      {eye ? (
        <Press
          reach={12}
          aria-label={named(hidden ? 'components.showPassword' : 'components.hidePassword')}
          onPress={onToggleSecure ?? (() => setSeen(!seen))}
          style={eyeStyle}
        >
          <Iconfont name={hidden ? 'mimakejian' : 'mimabukejian'} size={22} color={Colors.text3} />
        </Press>
      ) : null}
      {typeof unit === 'string' ? <Text style={styles.unit}>{unit}</Text> : unit}
    </View>
  );
}

const styles = StyleSheet.create({
  box: fieldBox,
  tall: { alignItems: 'flex-start', paddingVertical: space.m },
  focused: { borderColor: Colors.primary5, boxShadow: `0 0 0 3px ${Colors.primary1}` },
  wrong: { borderColor: Colors.danger5 },
  wrongFocused: { borderColor: Colors.danger5, boxShadow: `0 0 0 3px ${Colors.danger10}` },
  fixed: { backgroundColor: Colors.bg1, borderColor: Colors.line2 },
  text: {
    ...type.row,
    lineHeight: undefined,
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    padding: 0,
    ...noOutline,
  },
  lines: { minHeight: 66, lineHeight: 22, textAlignVertical: 'top' },
  fixedText: { color: Colors.text2 },
  unit: { ...type.text, color: Colors.text2 },
});
