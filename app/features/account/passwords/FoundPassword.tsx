import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { back, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

type Props = { text: string; fields: string[]; next?: 'InputValidCode' | 'SetNewPwd' };

/**
 * One of three pages that only show the steps of recovering a password. Nothing is sent; the button leads to the next
 * page.
 */
function Step({ text, fields, next }: Props) {
  useHeader({ title: I18n.t('account.foundPassword') });
  const goOn = () => {
    back();
    if (next) navigate(next);
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={goOn}>
          {I18n.t('common.next')}
        </Button>
      }
    >
      <Card>
        <Text style={type.label}>{I18n.t(text)}</Text>
        {fields.map((key) => (
          <Input key={key} placeholder={I18n.t(key)} />
        ))}
      </Card>
    </Screen>
  );
}

export const ForgotPwd = () => (
  <Step text="account.inputPhoneNumberToFoundPasswordLabel" fields={['account.phoneNumber']} next="InputValidCode" />
);

export const InputValidCode = () => (
  <Step text="account.inputCaptchaLabel" fields={['account.phoneNumber']} next="SetNewPwd" />
);

export const SetNewPwd = () => (
  <Step text="account.setNewPwd" fields={['account.newPasswordRules', 'account.inputPasswordAgainLabel']} />
);
