import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';

/** The field for a code from a message or mail. */
export const CodeField = ({ onChangeText, ...input }: InputProps) => (
  <Field label={I18n.t('account.captcha')}>
    <Input
      onChangeText={(text) => onChangeText?.(text.trim())}
      placeholder={I18n.t('account.inputCaptcha')}
      keyboardType="number-pad"
      autoComplete="one-time-code"
      {...input}
    />
  </Field>
);
