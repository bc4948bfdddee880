import { useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { noOutline, space, type } from '../theme';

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
              {hint ? <Text style={styles.hint}>{hint}</Text> : null}
            </>
          ) : null}
        </View>
        <TextInput
          aria-label={title}
          placeholderTextColor={Colors.text3}
          autoCapitalize="none"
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
          style={[styles.field, focused && { borderColor: Colors.primary5 }]}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { height: 65, flexDirection: 'row', alignItems: 'center' },
  mark: { width: 10, marginTop: 20, color: Colors.danger5 },
  body: { flex: 1 },
  head: { height: 20, flexDirection: 'row', alignItems: 'center', gap: space.s },
  hint: { ...type.note, color: Colors.text3 },
  field: {
    height: 32,
    padding: 0,
    fontSize: 16,
    color: Colors.text1,
    borderBottomWidth: 1,
    borderColor: Colors.line1,
    ...noOutline,
  },
});
