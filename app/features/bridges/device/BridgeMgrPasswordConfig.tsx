import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { checkKestroPassword } from '#/core/helpers/validate';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { useBridge } from '../access/useBridge';
import { changePassword } from './changePassword';

/** The administrator password that all bridges of a project share. */
export default function BridgeMgrPasswordConfig({ route }: ScreenProps<'BridgeMgrPasswordConfig'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo } = params;
  useHeader({ title: t('createNet.managePwd'), subtitle: network.networkName });
  const ask = useBridge(params);
  const [password, setPassword] = useState('');
  const [isChecked, setChecked] = useState(false);
  const { isValid, msg } = checkKestroPassword(password);
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.evBridgeConfigPwd, undefined, { network, fromNimbo });
      await changePassword(ask, params, password);
    },
    ['bridges', network.lnid],
    () => {
      toast.showCenterTips(t('netBridgeMng.passwordChanged'));
      back(route);
    },
    `password ${network.lnid}`,
  );
  const submit = () => {
    setChecked(true);
    if (isValid) save.run();
  };
  return (
    <Screen
      foot={
        <Button type="primary" loading={save.isBusy} onPress={submit}>
          {t('createNet.save')}
        </Button>
      }
    >
      <Text style={type.text}>{t('netBridgeMng.passwordForAll')}</Text>
      <Card>
        <Field label={t('netBridgeMng.newPassword')} error={isChecked ? msg : undefined}>
          <Input
            value={password}
            onChangeText={setPassword}
            placeholder={t('netBridgeMng.enterTheBridgeManagementPassword')}
            secureTextEntry
            clear
            maxLength={31}
          />
        </Field>
      </Card>
      <Text style={type.note}>{t('netBridgeMng.passwordTellOthers')}</Text>
    </Screen>
  );
}
