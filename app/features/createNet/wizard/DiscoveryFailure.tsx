import { useEffect, useState } from 'react';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Failure } from '#/components/screen/Failure';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { I18n } from '#/core/text/I18n';
import { type FindDevErrorAdvice, getFindDevErrorAdvice } from '#/model/create/getFindDevErrorAdvice';
import { platformName } from '#/platform/phone';
import { getConnection } from '#/platform/reachability';

type Props = {
  error: string;
  reason: string;
  /** The user has typed a wrong password. */
  isPasswordTyped: boolean;
  onRetry: () => void;
  /** Opens the self-check of the device beside the phone, on Android. Absent if the phone is elsewhere. */
  onCheck?: (type: NonNullable<FindDevErrorAdvice['type']>) => void;
  onPassword: (password: string) => void;
};

type Question = Pick<Props, 'error' | 'reason' | 'isPasswordTyped' | 'onPassword'>;

/** Asks for the password of the found devices, or of the router through which they go online. */
function PasswordQuestion({ error, reason, isPasswordTyped, onPassword }: Question) {
  const t = I18n.t;
  const [password, setPassword] = useState('');
  const isRouter = error === 'routeDevicePasswordError';
  const refusal = reason || (isPasswordTyped ? t('createNet2.pwdRefused') : undefined);
  return (
    <Card title={t(isRouter ? 'createNet2.routerPassword' : 'createNet2.needCorrectAdminPwd')}>
      <Field label={t('createNet2.pwd')} help={t('createNet2.pwdHelp')} error={password ? undefined : refusal}>
        <Input
          value={password}
          onChangeText={setPassword}
          secureTextEntry
          onSubmitEditing={() => password && onPassword(password)}
        />
      </Field>
      <Button type="primary" disabled={!password} onPress={() => onPassword(password)}>
        {t('createNet2.confirm')}
      </Button>
    </Card>
  );
}

/**
 * Tells why no device was found and what the user can do, and lets him search again. If a password was refused, asks
 * for the right one. `onCheck` opens a self-check of the device; without it, the devices are elsewhere.
 */
export function DiscoveryFailure({ error, reason, isPasswordTyped, onRetry, onCheck, onPassword }: Props) {
  const [isMetered, setMetered] = useState(false);
  useEffect(() => {
    if (platformName !== 'android') return;
    getConnection().then(
      (connection) => setMetered(connection.isConnectionExpensive),
      () => {},
    );
  }, []);
  if (error === 'kestroPasswordError' || error === 'routeDevicePasswordError') {
    return <PasswordQuestion {...{ error, reason, isPasswordTyped, onPassword }} />;
  }
  // `needButton`: a device didn't answer as it should, and a self-check may tell why.
  const { advice1, advice2, needButton: isUnanswered, type } = getFindDevErrorAdvice(isMetered, error, platformName);
  if (!onCheck && isUnanswered) {
    const text = [reason, I18n.t('createNet2.checkTunnel')].filter(Boolean).join('\n');
    return <Failure title={I18n.t('createNet2.notReachedThere')} message={text} onRetry={onRetry} />;
  }
  return (
    <>
      <Failure
        title={advice1 ?? I18n.t('createNet2.nothingFound')}
        message={[advice2, reason].filter(Boolean).join('\n')}
        onRetry={onRetry}
      />
      {onCheck && isUnanswered && type && platformName === 'android' ? (
        <Button type="text" onPress={() => onCheck(type)}>
          {I18n.t('createNet2.networkCheck')}
        </Button>
      ) : null}
    </>
  );
}
