import { StyleSheet, Text, type TextInputProps, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { space, type } from '../theme';

export type QuestionProps = Pick<TextInputProps, 'secureTextEntry' | 'placeholder'> & {
  title?: string;
  defaultValue?: string;
  cancelText?: string;
  onCancel?: () => void;
  onConfirm?: (text: string) => void;
};

type AskProps = QuestionProps & {
  text: string;
  setText: (text: string) => void;
  onToggleSecure?: () => void;
  keyboardType?: TextInputProps['keyboardType'];
  errorTxt?: string;
  tips?: string;
};

export function TextQuestion({
  title,
  text,
  setText,
  cancelText,
  onCancel,
  onConfirm,
  errorTxt,
  tips,
  secureTextEntry,
  ...input
}: AskProps) {
  return (
    <>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Field error={errorTxt} help={tips}>
        <Input
          {...input}
          autoFocus
          accessibilityLabel={title}
          value={text}
          onChangeText={setText}
          secureTextEntry={input.onToggleSecure ? secureTextEntry : secureTextEntry || undefined}
          returnKeyType="done"
          onSubmitEditing={() => onConfirm?.(text)}
        />
      </Field>
      <View style={styles.buttons}>
        <Button style={styles.button} onPress={() => onCancel?.()}>
          {cancelText ?? I18n.t('common.cancel')}
        </Button>
        <Button type="primary" style={styles.button} onPress={() => onConfirm?.(text)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  title: { ...type.header, textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: space.m },
  button: { flex: 1 },
});
