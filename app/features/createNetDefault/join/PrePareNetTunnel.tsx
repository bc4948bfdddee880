import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { navigate, type ScreenProps } from '#/core/navigation';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { I18n } from '#/core/text/I18n';
import { Preparation } from '#/features/createNet';
import { readRemoteAddress } from './remoteAddress';

/** The first step to a project elsewhere, whose main device is reached at an address. */
export default function PrePareNetTunnel({ route }: ScreenProps<'PrePareNetTunnel'>) {
  const t = I18n.t;
  const [typed, setTyped] = useState(route.params?.mainDeviceIp ?? '');
  const [isGiven] = useState(!!readRemoteAddress(typed));
  const [isWrong, setWrong] = useState(!!typed && !isGiven);
  // The duration of the project counts from here.
  useEffect(() => setCreateNetUuid(Date.now()), []);
  const goOn = () => {
    const address = readRemoteAddress(typed);
    setWrong(!address);
    if (!address) return;
    const next = () => navigate('PrePareNetWifiTunnel', { mainDeviceIp: address.url });
    if (address.isNear) return next();
    ask({
      title: t('createNet2.farAddress', { host: address.host }),
      message: t('createNet2.farAddressText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('createNet2.confirm'), onPress: next },
      ],
    });
  };
  return (
    <Preparation title={t('createNet2.addProj')} needsWifi={false} onReady={goOn}>
      {isGiven ? null : (
        <Card>
          <Field
            label={t('common.remoteDeviceIp')}
            help={t('createNet2.remoteAddressHelp')}
            error={isWrong ? t('createNet2.noAddress') : undefined}
          >
            <Input
              value={typed}
              onChangeText={(text) => {
                setTyped(text);
                setWrong(false);
              }}
              placeholder={t('common.remoteDeviceIpPlaceholder')}
              keyboardType="url"
              onSubmitEditing={goOn}
            />
          </Field>
        </Card>
      )}
    </Preparation>
  );
}
