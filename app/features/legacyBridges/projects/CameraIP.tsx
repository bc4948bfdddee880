import { useState } from 'react';
import { addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { Colors } from '#/core/constants/Colors';
import { CompareTwoObj } from '#/core/helpers/data';
import { isHostAddress } from '#/core/helpers/ipv4';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useTypedText } from './useTypedText';

/** Edits the list of addresses of the cameras behind a wireless bridge. Tests of the link ping them. */
export default function CameraIP({ route }: ScreenProps<'cameraIP'>) {
  const t = I18n.t;
  const { validCameraIP = [], reFreshConfig } = route.params ?? {};
  const [addresses, setAddresses] = useState(validCameraIP);
  const { typedText, setTypedText, fault, setFault } = useTypedText();
  const isChanged = !!typedText.trim() || !CompareTwoObj(addresses, validCameraIP);
  useHeader({ title: t('netBridgeMng.downCameraIP'), onBack: useWayBack(route, isChanged) });

  /** Returns the list with the typed address, or undefined if that is invalid. */
  const listWithTypedAddress = () => {
    const address = typedText.trim();
    if (!address || addresses.includes(address)) return addresses;
    if (isHostAddress(address)) return [...addresses, address];
    setFault(t('netBridgeMng.ipIllegal'));
    return undefined;
  };
  const add = () => {
    const list = listWithTypedAddress();
    if (!list) return;
    setAddresses(list);
    setTypedText('');
  };
  const save = () => {
    const list = listWithTypedAddress();
    if (!list) return;
    reFreshConfig?.(list);
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={save}>
          {t('common.save')}
        </Button>
      }
    >
      <Card>
        <Field label={t('netBridgeMng.cameraAddress')} help={t('netBridgeMng.cameraAddressHelp')} error={fault}>
          <Input
            value={typedText}
            onChangeText={setTypedText}
            onSubmitEditing={add}
            keyboardType={addressKeyboard}
            placeholder={t('netBridgeMng.forExampleAs19210')}
            unit={
              <Press reach={12} aria-label={t('netBridgeMng.addThem')} onPress={add}>
                <Iconfont name="plus-circle" color={Colors.primary5} />
              </Press>
            }
          />
        </Field>
      </Card>
      {addresses.length ? (
        <Rows>
          {addresses.map((address) => (
            <Row
              key={address}
              icon="camera1"
              title={address}
              control={
                <Press
                  reach={10}
                  aria-label={labelled(t('common.delete'), address)}
                  onPress={() => setAddresses(addresses.filter((otherAddress) => otherAddress !== address))}
                >
                  <Iconfont name="shanchu" color={Colors.text2} />
                </Press>
              }
            />
          ))}
        </Rows>
      ) : null}
    </Screen>
  );
}
