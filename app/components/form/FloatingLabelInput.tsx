import { useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { hintColor, noOutline, outlineColor, space, type } from '../theme';

type Props = Omit<TextInputProps, 'value'> & {
  title?: string;
  hint?: string;
  notNull?: boolean;
  /** The first text. */
  value?: string | null;
  callbackParent?: (text: string) => void;
};

/** An input whose title shows while it is in use or filled. */
export function FloatingLabelInput({ title, hint, notNull, value, callbackParent, ...input }: Props) {
  const [text, setText] = useState(value ?? '');
  const [named, setNamed] = useState(text !== '');
  const [focused, setFocused] = useState(false);
  return (
    <View style={styles.block}>
      <Text style={styles.mark}>{notNull ? '* ' : ''}</Text>
      <View style={styles.body}>
        <View style={styles.head}>
          {named ? (
            <>
              <Text style={[type.note, focused && { color: Colors.primary5 }]}>{title}</Text>
              {hint ? <Text style={type.note}>{hint}</Text> : null}
            </>
          ) : null}
        </View>
        <TextInput
          aria-label={title}
          placeholderTextColor={hintColor}
          autoCapitalize="none"
          autoCorrect={input.secureTextEntry === undefined}
          {...input}
          value={text}
          onFocus={(event) => {
            setNamed(true);
            setFocused(true);
            input.onFocus?.(event);
          }}
          onBlur={(event) => {
            setNamed(text.trim() !== '');
            setFocused(false);
            input.onBlur?.(event);
          }}
          onChangeText={(next) => {
            setText(next);
            callbackParent?.(next);
          }}
          style={[styles.field, focused && { borderColor: Colors.primary5 }, input.style]}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { height: 65, flexDirection: 'row', alignItems: 'center' },
  mark: { width: 10, marginTop: 20, color: Colors.danger5 },
  body: { flex: 1 },
  head: {
    position: 'absolute',
    zIndex: 1,
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    pointerEvents: 'none',
  },
  field: {
    // The touch area takes in the title above the field.
    height: 48,
    padding: 0,
    paddingTop: 20,
    fontSize: 16,
    color: Colors.text1,
    borderBottomWidth: 1,
    borderColor: outlineColor,
    ...noOutline,
  },
});
