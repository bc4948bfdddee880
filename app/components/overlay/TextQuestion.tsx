import { StyleSheet, Text, type TextInputProps } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { type } from '../theme';
import { Answers } from './Answers';

export type QuestionProps = Pick<TextInputProps, 'secureTextEntry' | 'placeholder'> & {
  title?: string;
  defaultValue?: string;
  cancelText?: string;
  onCancel?: () => void;
  onConfirm?: (text: string) => void;
};

type Props = QuestionProps & {
  text: string;
  setText: (text: string) => void;
  onToggleSecure?: () => void;
  keyboardType?: TextInputProps['keyboardType'];
  errorTxt?: string;
  tips?: string;
  act?: string;
};

/** A question with a field for the answer, and its two buttons. */
export function TextQuestion({
  title,
  text,
  setText,
  cancelText,
  onCancel,
  onConfirm,
  errorTxt,
  tips,
  act = I18n.t('common.confirm'),
  ...input
}: Props) {
  return (
    <>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Field error={errorTxt} help={tips} style={styles.field}>
        <Input
          {...input}
          autoFocus
          accessibilityLabel={title}
          value={text}
          onChangeText={setText}
          returnKeyType="done"
          onSubmitEditing={() => onConfirm?.(text)}
          style={styles.box}
          textStyle={styles.text}
        />
      </Field>
      <Answers
        buttons={[
          { text: cancelText ?? I18n.t('common.cancel'), style: 'cancel', onPress: onCancel },
          { text: act, onPress: () => onConfirm?.(text) },
        ]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  title: { ...type.header, textAlign: 'center' },
  field: { width: 244, alignSelf: 'center' },
  box: { minHeight: 44 },
  text: { fontSize: 18 },
});
