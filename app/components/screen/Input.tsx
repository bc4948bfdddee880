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
import { memoControl } from '../kit/memoControl';
import { Press } from '../kit/Press';
import { fieldBox, hintColor, noOutline, space, type } from '../theme';
import { FieldContext, LockContext, useControlState, useIsFixed } from './fieldContext';

export type InputProps = Omit<TextInputProps, 'style'> & {
  ref?: Ref<TextInput>;
  icon?: IconName | (string & {});
  /** At the right end: "Mbps", a button. */
  unit?: ReactNode;
  /** A button that empties the field. */
  clear?: boolean;
  error?: boolean;
  /** For a Wi-Fi's name: straightens the curly quotes of an iPhone, which would make it another name. */
  isSsid?: boolean;
  /** Called by the eye, if the owner keeps whether the text is hidden. */
  onToggleSecure?: () => void;
  eyeStyle?: StyleProp<ViewStyle>;
  /** Of the box around the text. */
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
};

/**
 * Turns commas into decimal points, because many countries' keyboards have only a comma. If the value has commas
 * between its thousands, only a comma at the end is turned.
 */
const withPoint = (text: string, value = '') =>
  value.includes(',') ? text.replace(/,$/, '.') : text.replace(/[,，。]/g, '.');

/** The zeros of scripts with digits of their own: Arabic, Persian, Hindi, Bengali, Thai, Burmese, Chinese. */
const ZEROS = [...'٠۰०০๐၀０'].map((zero) => zero.charCodeAt(0));

/** Turns the digits of other scripts into those from 0 to 9. */
const withPlainDigits = (text: string) =>
  text.replace(/[^ -~]/g, (sign) => {
    const code = sign.charCodeAt(0);
    const zero = ZEROS.find((firstDigit) => code >= firstDigit && code < firstDigit + 10);
    return zero ? `${code - zero}` : sign;
  });

const withStraightQuotes = (text: string) => text.replace(/[‘’]/g, "'").replace(/[“”]/g, '"');

const NUMBER_KEYBOARDS: readonly (string | undefined)[] = ['decimal-pad', 'numeric', 'numbers-and-punctuation'];

/** Returns whether the text came from `before` by typing or deleting, not by pasting. */
const isTypedAfter = (before: string, text: string) =>
  text.slice(0, -1) === before || before.startsWith(text) || before !== before.trim();

type TypingProps = Pick<InputProps, 'value' | 'onChangeText' | 'keyboardType' | 'multiline' | 'isSsid'> & {
  isPassword: boolean;
};

/**
 * Returns the text that a field shows, and the handlers for typing and for leaving it. The form gets what the user
 * means, without blanks around it and with plain digits, while the field shows what he has typed.
 */
const useTyping = ({ value, onChangeText, keyboardType, multiline, isSsid, isPassword }: TypingProps) => {
  const [typedText, setTypedText] = useState<string>();
  // Keyboards add a blank after suggested words, and pasted texts often end with one. Users don't see it.
  const cleaned = (text: string) => {
    if (isPassword || multiline) return text;
    // A name that already has curly quotes keeps them.
    const hasCurlyQuotes = /[‘’“”]/.test(value ?? '');
    return isSsid && !hasCurlyQuotes ? withStraightQuotes(text.trim()) : text.trim();
  };
  /** The text after the last key. `value` may lack it: two keys may be pressed before the field is drawn again. */
  const currentText = useRef('');
  currentText.current = value ?? '';
  const change = (newText: string) => {
    const before = currentText.current;
    currentText.current = newText;
    let text = newText;
    // A blank at the end of a password belongs to it if it was typed, but not if it was pasted.
    if (isPassword && !isTypedAfter(before, newText)) text = newText.trim();
    else if (/-pad|^num/.test(keyboardType ?? '')) text = withPlainDigits(newText);
    // Many countries' keyboards have a comma in place of the decimal point.
    if (NUMBER_KEYBOARDS.includes(keyboardType)) text = withPoint(text, value);
    setTypedText(text);
    onChangeText?.(cleaned(text));
  };
  return {
    text: typedText !== undefined && cleaned(typedText) === value ? typedText : value,
    change,
    end: () => setTypedText(undefined),
  };
};

/** A text field. Inside a `Field` it takes its name and its red border from there. */
export const Input = memoControl(function Input({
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
  const isFixed = useIsFixed(!editable);
  const isLocked = useContext(LockContext);
  const [isFocused, setFocused] = useState(false);
  const [isShown, setShown] = useState(false);
  const { multiline, keyboardType } = input;
  const hasError = error || !!field.error;
  const errorStyle = isFocused ? styles.wrongFocused : styles.wrong;
  const controlState = useControlState(error);
  /** Also while it is shown. */
  const isPassword = secureTextEntry !== undefined || !!onToggleSecure;
  const isHidden = secureTextEntry && !isShown;
  const typing = useTyping({ value: input.value, onChangeText, keyboardType, multiline, isSsid, isPassword });
  // Phones would turn names and accounts into words. Android corrects only if told to; if forbidden, it may drop the
  // suggestions that are needed to type Chinese.
  const isCorrected = input.autoCorrect ?? (multiline || input.autoCapitalize === 'sentences');
  const correctionOff = Platform.OS === 'android' && !isPassword ? undefined : false;
  const name = input.accessibilityLabel ?? field.label ?? input.placeholder;
  /** Names the field, too: a page may have several with the same button. */
  const buttonLabel = (key: string) => [I18n.t(key), name].filter(Boolean).join(', ');
  return (
    <View
      style={[
        styles.box,
        multiline && styles.tall,
        isFocused && styles.focused,
        hasError && errorStyle,
        isFixed && styles.fixed,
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
        // On Android, React Native removes the keyboard's decimal point if "none" is set after the keyboard's type.
        autoCapitalize={Platform.OS === 'android' && NUMBER_KEYBOARDS.includes(keyboardType) ? 'words' : 'none'}
        // Otherwise Android offers the user's own account here, and stores the text as its password.
        autoComplete={isPassword ? 'off' : undefined}
        {...controlState}
        {...input}
        autoCorrect={isCorrected || correctionOff}
        // An iPhone's other keyboards type curly quotes and long dashes, even in a password.
        keyboardType={keyboardType ?? (isPassword ? 'ascii-capable' : 'default')}
        value={typing.text}
        editable={!isFixed && !isLocked}
        secureTextEntry={isHidden}
        onChangeText={typing.change}
        onFocus={(event) => {
          setFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          typing.end();
          onBlur?.(event);
        }}
        style={[styles.text, multiline && styles.lines, isFixed && styles.fixedText, textStyle]}
      />
      {clear && !isFixed && input.value ? (
        <Press reach={12} aria-label={buttonLabel('components.clear')} onPress={() => onChangeText?.('')}>
          <Iconfont name="guanbi" size={20} color={Colors.text3} />
        </Press>
      ) : null}
      {onToggleSecure || secureTextEntry ? (
        <Press
          onlyShows
          reach={12}
          aria-label={buttonLabel(isHidden ? 'components.showPassword' : 'components.hidePassword')}
          onPress={onToggleSecure ?? (() => setShown(!isShown))}
          style={eyeStyle}
        >
          <Iconfont name={isHidden ? 'mimakejian' : 'mimabukejian'} size={22} color={Colors.text3} />
        </Press>
      ) : null}
      {typeof unit === 'string' ? <Text style={styles.unit}>{unit}</Text> : unit}
    </View>
  );
});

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
