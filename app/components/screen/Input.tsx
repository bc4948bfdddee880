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
 * Turns commas into decimal points, because many countries' keyboards have only a comma. If the value has commas between its
 * thousands, only a comma at the end is turned.
 */
const withPoint = (text: string, value = '') =>
  value.includes(',') ? text.replace(/,$/, '.') : text.replace(/[,，。]/g, '.');

/** The zeros of scripts with digits of their own: Arabic, Persian, Hindi, Bengali, Thai, Burmese, Chinese. */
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
  const [isShown, setShown] = useState(false);
  const [typed, setTyped] = useState<string>();
  const wrong = error || !!field.error;
  const state = useControlState(error);
  /** Also while it is shown. */
  const isPassword = secureTextEntry !== undefined || !!onToggleSecure;
  const hidden = secureTextEntry && !isShown;
  const isNumber = /-pad|^num/.test(input.keyboardType ?? '');
  // A name that already has curly quotes keeps them.
  const withStraightQuotes = (text: string) =>
    isSsid && !/[‘’“”]/.test(input.value ?? '') ? text.replace(/[‘’]/g, "'").replace(/[“”]/g, '"') : text;
  // Keyboards add a blank after suggested words, and pasted texts often end with one. Users don't see it.
  const withoutBlanks = (text: string) => (isPassword || input.multiline ? text : withStraightQuotes(text.trim()));
  const value = typed !== undefined && withoutBlanks(typed) === input.value ? typed : input.value;
  /** Kept here because two keys may be pressed before the field is drawn again. */
  const presentText = useRef('');
  presentText.current = input.value ?? '';
  const change = (given: string) => {
    // A blank at the end of a password belongs to it if it was typed, but not if it was pasted.
    const before = presentText.current;
    presentText.current = given;
    const isTyped = given.slice(0, -1) === before || before.startsWith(given) || before !== before.trim();
    const text = isPassword && !isTyped ? given.trim() : isNumber ? withPlainDigits(given) : given;
    const converted = NUMBER_KEYBOARDS.includes(input.keyboardType) ? withPoint(text, input.value) : text;
    setTyped(converted);
    onChangeText?.(withoutBlanks(converted));
  };
  const eye = onToggleSecure || secureTextEntry;
  // Phones would turn names and accounts into words. Android corrects only if told to; if forbidden, it may drop the
  // suggestions that are needed to type Chinese.
  const isCorrected = input.autoCorrect ?? (input.multiline || input.autoCapitalize === 'sentences');
  const notCorrected = Platform.OS === 'android' && !isPassword ? undefined : false;
  const name = input.accessibilityLabel ?? field.label ?? input.placeholder;
  /** Names the field, too: a page may have several with the same button. */
  const labelFor = (does: string) => [I18n.t(does), name].filter(Boolean).join(', ');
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
        // On Android, React Native removes the keyboard's decimal point if "none" is set after the keyboard's type.
        autoCapitalize={Platform.OS === 'android' && NUMBER_KEYBOARDS.includes(input.keyboardType) ? 'words' : 'none'}
        // Otherwise Android offers the user's own account here, and stores the text as its password.
        autoComplete={isPassword ? 'off' : undefined}
        {...state}
        {...input}
        autoCorrect={isCorrected || notCorrected}
        // An iPhone's other keyboards type curly quotes and long dashes, even in a password.
        keyboardType={input.keyboardType ?? (isPassword ? 'ascii-capable' : 'default')}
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
        <Press reach={12} aria-label={labelFor('components.clear')} onPress={() => onChangeText?.('')}>
          <Iconfont name="guanbi" size={20} color={Colors.text3} />
        </Press>
      ) : null}
      {eye ? (
        <Press
          reach={12}
          aria-label={labelFor(hidden ? 'components.showPassword' : 'components.hidePassword')}
          onPress={onToggleSecure ?? (() => setShown(!isShown))}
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
