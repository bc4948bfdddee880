import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { atMainDevice } from '#/components/network/mainDeviceSession';
import { Toast } from '#/components/overlay/Toast';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { checkHomeKestroPassword, checkKestroPassword } from '#/core/helpers/validate';
import { back, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { setNetworkPassword } from '#/model/settings/setNetworkPassword';

/** The administrator password of all devices of a network. */
export default function EditKestroPassword({ route }: ScreenProps<'EditKestroPassword'>) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  useHeader({ title: t('createNet.modDevicePwd'), subtitle: network.networkName });
  const [password, setPassword] = useState(network.kestroPassword ?? '');
  const [isChecked, setChecked] = useState(false);
  const isHome = network.masterList?.[0]?.productType === 'WIM';
  const { isValid, msg } = (isHome ? checkHomeKestroPassword : checkKestroPassword)(password);

  const save = useWrite(
    async () => {
      const set = () => setNetworkPassword(network, network.kestroPassword ?? '', password, fromNimbo);
      try {
        await (fromNimbo ? set() : atMainDevice(network, set));
        trackEvent(eventRecords.ChangeKestroPW, undefined, { network });
        if (!fromNimbo) Toast.success(t('kestroPassword.success'));
      } catch (error) {
        tell('createNet.modPwdFailed', reasonOf(error));
      }
    },
    [],
    () => back(route),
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
          {t('createNet.configFinished')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('createNet.devicePwdTip')}
          help={t(isHome ? 'createNet.devicePwdWimTip' : 'createNet.devicePwdLimitTip')}
          error={isChecked ? msg : undefined}
        >
          <Input value={password} onChangeText={setPassword} secureTextEntry clear maxLength={31} />
        </Field>
      </Card>
      <Text style={type.note}>{t('createNet.devicePwdEmptyTip')}</Text>
    </Screen>
  );
}
