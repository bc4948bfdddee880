import { useState } from 'react';
import { Text } from 'react-native';
import { checkKestroPassword } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { Card } from '../screen/Card';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { Screen } from '../screen/Screen';
import { type } from '../theme';

type Props = {
  label: string;
  /** What a new password means for others. */
  note: string;
  currentPassword?: string;
  /** The devices may have another password, so the current one can be saved again. */
  isUnsure?: boolean;
  isBusy: boolean;
  /** Gets only valid passwords. */
  onSave: (password: string) => void;
};

/**
 * A screen where the user changes the administrator password of devices. "Save" shows what is wrong with the password,
 * or passes it to `onSave`. An unchanged password can be saved only after a first try, or with `isUnsure`.
 */
export function NewPassword({ label, note, currentPassword = '', isUnsure, isBusy, onSave }: Props) {
  const [passwordBefore] = useState(currentPassword);
  const [password, setPassword] = useState(currentPassword);
  const [isChecked, setChecked] = useState(false);
  const { isValid, msg } = checkKestroPassword(password);
  const submit = () => {
    setChecked(true);
    if (isValid) onSave(password);
  };
  return (
    <Screen
      isLocked={isBusy}
      foot={
        <Button
          type="primary"
          loading={isBusy}
          // After a failed try, now or earlier (`isUnsure`), the devices may have either password.
          disabled={password === passwordBefore && !isChecked && !isUnsure}
          onPress={submit}
        >
          {I18n.t('createNet.save')}
        </Button>
      }
    >
      <Card>
        <Field label={label} help={I18n.t('createNet.devicePwdLimitTip')} error={isChecked ? msg : undefined}>
          <Input value={password} onChangeText={setPassword} secureTextEntry clear maxLength={31} />
        </Field>
      </Card>
      <Text style={type.note}>{note}</Text>
    </Screen>
  );
}
