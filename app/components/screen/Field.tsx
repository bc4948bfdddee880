import { memo, type ReactNode, useContext, useId, useLayoutEffect, useMemo, useRef } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { space, type } from '../theme';
import { FaultyFieldsContext, FieldContext } from './fieldContext';

type Props = {
  label?: string;
  required?: boolean;
  /** What to enter, or how much of it there is already. */
  help?: string;
  /** Says what would be right. It takes the help's place. */
  error?: string;
  /** At the right of the label. */
  extra?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const Label = memo(({ label, required, extra }: Pick<Props, 'label' | 'required' | 'extra'>) => (
  <View style={styles.head}>
    <Text style={styles.label}>
      {label}
      {required ? <Text style={styles.required}> *</Text> : null}
    </Text>
    {extra}
  </View>
));

const Note = memo(({ id, text, isError }: { id?: string; text: string; isError: boolean }) => (
  <Text id={id} role={isError ? 'alert' : undefined} style={isError ? styles.error : type.note}>
    {text}
  </Text>
));

/**
 * Puts a label above a form's control, and an error or a help text below it. A field with an error is reported to the
 * form, which scrolls to the first one.
 */
export function Field({ label, required, help, error, extra, style, children }: Props) {
  const note = error || help;
  const id = useId();
  const noteId = note ? id : undefined;
  const fieldInfo = useMemo(() => ({ label, required, error, noteId }), [label, required, error, noteId]);
  const faultyFields = useContext(FaultyFieldsContext);
  const frame = useRef<View>(null);
  const isFaulty = !!error;
  useLayoutEffect(
    () => (isFaulty && frame.current ? faultyFields?.add(frame.current) : undefined),
    [isFaulty, faultyFields],
  );
  return (
    <View ref={frame} style={[styles.field, style]}>
      {label || extra ? <Label {...{ label, required, extra }} /> : null}
      <FieldContext.Provider value={fieldInfo}>{children}</FieldContext.Provider>
      {note ? <Note id={noteId} text={note} isError={isFaulty} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  label: { ...type.label, flex: 1 },
  required: { color: Colors.danger5 },
  error: { ...type.note, color: Colors.danger5 },
});
