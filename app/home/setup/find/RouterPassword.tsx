import { useState } from 'react';
import { Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Props = {
  ssidName: string;
  /** The password that the user typed was wrong. */
  isRefused: boolean;
  /** The router's message about it. */
  reason?: string;
  onForgotten: () => void;
  onPassword: (password: string) => void;
};

/** Asks for the password of a router that is already set up. */
export function RouterPassword({ ssidName, isRefused, reason, onForgotten, onPassword }: Props) {
  const t = I18n.t;
  const [password, setPassword] = useState('');
  const submit = () => {
    if (password) onPassword(password);
  };
  return (
    <Screen
      foot={
        <Button type="primary" disabled={!password} onPress={submit}>
          {t('common.next')}
        </Button>
      }
    >
      <Text role="heading" style={type.title}>
        {t('createNet.hasPassword', { name: ssidName })}
      </Text>
      <Card>
        <Field
          label={t('createNet.devPassword')}
          required
          help={t('createNet.devPasswordTips')}
          error={isRefused && !password ? reason || t('createNet.pwdError') : undefined}
        >
          <Input
            value={password}
            onChangeText={setPassword}
            secureTextEntry
            placeholder={t('createNet.devPsdInputTips')}
            onSubmitEditing={submit}
          />
        </Field>
      </Card>
      <Button type="text" onPress={onForgotten}>
        {t('createNet.forgotPsd')}
      </Button>
    </Screen>
  );
}
