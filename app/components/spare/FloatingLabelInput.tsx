/*
 * Keeps the typed text in its own state and reports each change to the caller. Focus shows the
 * title, and leaving the field hides it again if nothing but blanks was typed. The title is also
 * passed through `FieldContext`, so the field has its label while none is drawn.
 */
import { useState } from 'react';
import { StyleSheet, Text, type TextInputProps, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { FieldContext } from '../screen/fieldContext';
import { Input } from '../screen/Input';
import { space, type } from '../theme';

type Props = Omit<TextInputProps, 'value'> & {
  title?: string;
  /**
   * Shown beside the title, and hidden along with it.
   */
  hint?: string;
  notNull?: boolean;
  /** The first text. */
  value?: string | null;
  /**
   * Gets the text untrimmed. An `onChangeText` from the caller doesn't run, as the field sets its
   * own after the spread props.
   */
  callbackParent?: (text: string) => void;
};

/** A text field whose title stands above it only while the user types or there is text in it. */
export function FloatingLabelInput({ title, hint, notNull, value, callbackParent, style, ...input }: Props) {
  // Read on the first render only: a later `value` doesn't change the field.
  const [text, setText] = useState(value ?? '');
  const [hasTitle, setHasTitle] = useState(text !== '');
  return (
    <View style={styles.block}>
      <Text style={styles.mark}>{notNull ? '* ' : ''}</Text>
      <View style={styles.body}>
        <View style={styles.head}>
          {hasTitle ? <Text style={type.note}>{title}</Text> : null}
          {hasTitle && hint ? <Text style={type.note}>{hint}</Text> : null}
        </View>
        <FieldContext.Provider value={{ label: title, required: notNull }}>
          <Input
            {...input}
            value={text}
            onFocus={(event) => {
              // This handler replaces the one in `input`, so it has to call that itself.
              setHasTitle(true);
              input.onFocus?.(event);
            }}
            onBlur={(event) => {
              // Two blanks, for example, hide the title but remain in the field.
              setHasTitle(text.trim() !== '');
              input.onBlur?.(event);
            }}
            onChangeText={(newText) => {
              setText(newText);
              callbackParent?.(newText);
            }}
            style={styles.field}
            textStyle={style}
          />
        </FieldContext.Provider>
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
  // The touch area takes in the title above the field.
  field: {
    minHeight: 48,
    paddingHorizontal: 0,
    paddingTop: 20,
    borderWidth: 0,
    borderBottomWidth: 1,
    borderRadius: 0,
    boxShadow: 'none',
  },
});
