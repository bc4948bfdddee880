import { useState } from 'react';
import { AddressFields } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { Colors } from '#/core/constants/Colors';
import { CompareTwoObj } from '#/core/helpers/data';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { secondaryFault } from './interfaceForm';

const EMPTY = { ip: '', mask: '' };

/**
 * Lets the user add and delete further addresses of an interface. They are handed to the interface's form
 * (`getFinalData`), which saves them.
 */
export default function DevDetailL3ConfigSecondIp({ route }: ScreenProps<'DevDetailL3ConfigSecondIp'>) {
  const t = I18n.t;
  const { name, secondaryIps, l3ConfigList, getFinalData } = route.params;
  const [addresses, setAddresses] = useState(secondaryIps);
  const [typedAddress, setTypedAddress] = useState(EMPTY);
  const [fault, setFault] = useState('');
  const isChanged = !!typedAddress.ip || !CompareTwoObj(addresses, secondaryIps);
  useHeader({ title: t('switch.l3SecondaryIp'), onBack: useWayBack(route, isChanged) });

  /** Returns the addresses with the typed one, or undefined if that isn't valid. */
  const withTypedAddress = () => {
    const address = { ipaddr: typedAddress.ip, netmask: typedAddress.mask };
    const reason = secondaryFault(address, [...l3ConfigList, { iftype: '', l3Name: name, secondary_ip: addresses }]);
    setFault(reason);
    return reason ? undefined : [...addresses, address];
  };
  const add = () => {
    const newAddresses = withTypedAddress();
    if (!newAddresses) return;
    setAddresses(newAddresses);
    setTypedAddress(EMPTY);
  };
  const finish = () => {
    const newAddresses = typedAddress.ip ? withTypedAddress() : addresses;
    if (!newAddresses) return;
    getFinalData(newAddresses);
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={finish}>
          {t('common.confirm')}
        </Button>
      }
    >
      {addresses.length ? (
        <Rows>
          {addresses.map(({ ipaddr, netmask }) => (
            <Row
              key={ipaddr}
              title={ipaddr}
              note={netmask}
              control={
                <Press
                  aria-label={labelled(t('common.delete'), ipaddr)}
                  reach={10}
                  onPress={() => {
                    setAddresses(addresses.filter((address) => address.ipaddr !== ipaddr));
                    setFault('');
                  }}
                >
                  <Iconfont name="shanchu" color={Colors.text2} />
                </Press>
              }
            />
          ))}
        </Rows>
      ) : null}
      <Card title={t('switch.l3AddSecondaryIp')}>
        <AddressFields
          value={typedAddress}
          onChange={({ ip, mask }) => {
            setTypedAddress({ ip, mask });
            setFault('');
          }}
          isChecked={!!fault}
        />
        {fault ? <Notice tone="danger" text={fault} /> : null}
        <Button disabled={!typedAddress.ip} onPress={add}>
          {t('common.add')}
        </Button>
      </Card>
    </Screen>
  );
}
