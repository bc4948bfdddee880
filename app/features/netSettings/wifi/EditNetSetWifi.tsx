import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { wifiKey } from '#/model/readKeys';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { validateName } from '#/model/validateName';
import { checkSsid, checkWifiPassword } from '#/model/validators';
import { setMainSsid } from './mainSsid';

/** Lets the user set the name and password of a network's first Wi-Fi, and the name of the network. */
export default function EditNetSetWifi({ route }: ScreenProps<'EditNetSetWifi'>) {
  const t = I18n.t;
  const { network } = route.params;
  const [name, setName] = useState(network.networkName ?? '');
  const [ssidName, setSsidName] = useState(network.mainSsid ?? '');
  const [password, setPassword] = useState('');
  const [isOpen, setOpen] = useState(false);
  const isRenamed = name !== (network.networkName ?? '');
  const save = useWrite(
    async () => {
      await setMainSsid(network, { ssidName, password: isOpen ? '' : password });
      if (!isRenamed) return;
      if (network.nimboGroupId) await setNetworkName(network, name);
      else await keepOnRecord(network, { networkName: name }, true);
    },
    wifiKey(network),
    () => back(route),
    { name: `name and wifi ${network.lnid}` },
  );
  const isChanged = isRenamed || ssidName !== (network.mainSsid ?? '') || !!password || isOpen;
  useHeader({
    title: t('EditNetInfo.netConfigDesc'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isChanged && !save.isBusy),
  });
  const onNextPressed = () => {
    if (!checkSsid(ssidName)) return tell('createNet.wifiNameIllegal', t('createNet.inputWifiNameTip'));
    if (!isOpen && (!checkWifiPassword(password) || password.length > 16)) {
      return tell('createNet.wifiPwdIllegal', t('createNet.pwdRange8_16'));
    }
    const { success, message } = validateName(name);
    if (isRenamed && !success) return tell('common.notice', message);
    save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} onPress={onNextPressed}>
          {t('common.next')}
        </Button>
      }
    >
      <Card title={t('createNet.inputWiFiPwd')}>
        <Field label={t('createNet2.WiFiName')}>
          <Input isSsid value={ssidName} onChangeText={setSsidName} />
        </Field>
        {isOpen ? null : (
          <Field label={t('createNet2.WiFiPwd')} help={t('createNet.pwdRange8_16')}>
            <Input value={password} onChangeText={setPassword} secureTextEntry />
          </Field>
        )}
      </Card>
      <Rows>
        <SwitchRow title={t('createNet2.openWiFi')} value={isOpen} onChange={setOpen} />
      </Rows>
      <Card>
        <Field label={t('createNet.nameProject')}>
          <Input value={name} onChangeText={setName} />
        </Field>
      </Card>
      <Text style={type.note}>{t('netInfo.homeEffect')}</Text>
    </Screen>
  );
}
