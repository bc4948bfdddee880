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

/**
 * Begins a project that the phone isn't near: explains how to prepare the devices, and asks for the address of the main
 * device, unless the page was opened with it. The user has to confirm an address in the public Internet.
 */
export default function PrePareNetTunnel({ route }: ScreenProps<'PrePareNetTunnel'>) {
  const t = I18n.t;
  const [typedAddress, setTypedAddress] = useState(route.params?.mainDeviceIp ?? '');
  const [hadAddress] = useState(!!readRemoteAddress(typedAddress));
  const [isWrong, setWrong] = useState(!!typedAddress && !hadAddress);
  // The duration of the project counts from here.
  useEffect(() => setCreateNetUuid(Date.now()), []);
  const goOn = () => {
    const address = readRemoteAddress(typedAddress);
    setWrong(!address);
    if (!address) return;
    const openNext = () => navigate('PrePareNetWifiTunnel', { mainDeviceIp: address.url });
    if (address.isNear) return openNext();
    ask({
      title: t('createNet2.farAddress', { host: address.host }),
      message: t('createNet2.farAddressText'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('createNet2.confirm'), onPress: openNext },
      ],
    });
  };
  return (
    <Preparation title={t('createNet2.addProj')} needsWifi={false} onReady={goOn}>
      {hadAddress ? null : (
        <Card>
          <Field
            label={t('common.remoteDeviceIp')}
            help={t('createNet2.remoteAddressHelp')}
            error={isWrong ? t('createNet2.noAddress') : undefined}
          >
            <Input
              value={typedAddress}
              onChangeText={(text) => {
                setTypedAddress(text);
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
