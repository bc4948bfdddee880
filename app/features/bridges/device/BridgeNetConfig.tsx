import { useRef, useState } from 'react';
import { Text } from 'react-native';
import { addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input, type InputProps } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Segments } from '#/components/screen/Segments';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getPykDeviceHostName } from '../access/bridgeNames';
import { useBridge } from '../access/useBridge';
import {
  type AddressForm,
  changedAddress,
  formFault,
  getNetworkGateway,
  isSameAddress,
  readAddress,
  saveAddress,
  withGateway,
} from './addressForm';
import { LinkForm } from './LinkForm';

type Props = ScreenProps<'BridgeNetConfig'>;

/**
 * Reads the address by which a wireless bridge is managed, and lets the user change it or leave it to the network
 * (DHCP).
 */
export default function BridgeNetConfig({ route }: Props) {
  const { params } = route;
  const { network, fromNimbo, curDev } = params;
  useHeader({ title: I18n.t('netBridgeMng.address'), subtitle: getPykDeviceHostName(curDev) });
  const runAtBridge = useBridge(params);
  const { sn } = curDev;
  const query = useRead(['address of a bridge', route.key], () => readAddress(runAtBridge, sn));

  const save = (form: AddressForm, before: AddressForm) => {
    const proto = form.ipType === 'dynamic' ? 'dhcp' : 'static';
    trackEvent(eventRecords.evBridgeConfigNet, { serialNumber: sn, proto }, { curDev, network, fromNimbo });
    return saveAddress(runAtBridge, sn, changedAddress(form, before));
  };
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.failedObtainDeviceNetworkConfiguration')}>
      {(form) => <NetForm route={route} currentAddress={form} save={save} />}
    </ReadingScreen>
  );
}

type FormProps = Props & {
  currentAddress: AddressForm;
  save: (form: AddressForm, before: AddressForm) => Promise<void>;
};

/** Edits the address of a bridge. The form adapts the gateway's address to it until the user enters another one. */
function NetForm({ route, currentAddress, save }: FormProps) {
  const t = I18n.t;
  const [before] = useState(currentAddress);
  const [typedForm, setTypedForm] = useState(before);
  // A blank at the end may precede another address.
  const form = { ...typedForm, dns: typedForm.dns.trim() };
  const { base, noteTry } = useFormBaseline(form, before);
  const [isChecked, setChecked] = useState(false);
  /** The last valid address, to which the gateway belongs. */
  const lastValidForm = useRef(before);
  const fault = formFault(form);
  const errorOf = (field: keyof AddressForm) => (isChecked && fault?.field === field ? t(fault.text) : undefined);
  const change = (fields: Partial<AddressForm>) => setTypedForm((currentForm) => ({ ...currentForm, ...fields }));

  const changeAndFitGateway = (fields: Partial<AddressForm>) => {
    const nextForm = withGateway({ ...typedForm, ...fields }, lastValidForm.current);
    if (getNetworkGateway(nextForm.ip, nextForm.mask)) lastValidForm.current = nextForm;
    setTypedForm(nextForm);
  };
  const suggestAddress = () => {
    if (!form.ip) changeAndFitGateway({ ip: '192.168.', mask: '255.255.255.0' });
  };
  const inputPropsOf = (name: 'ip' | 'mask' | 'gateway', placeholder: string): InputProps => ({
    value: typedForm[name],
    onChangeText: (text) => (name === 'gateway' ? change : changeAndFitGateway)({ [name]: text.trim() }),
    placeholder: t(placeholder),
    keyboardType: addressKeyboard,
  });

  return (
    <LinkForm
      route={route}
      title={t('netBridgeMng.address')}
      canSave={!isSameAddress(form, base)}
      check={() => {
        setChecked(true);
        return !fault;
      }}
      risk={`${t('netBridgeMng.linkDisconnection')}\n${t('netBridgeMng.wrongAddressTip')}`}
      save={() => {
        noteTry();
        return save(form, base);
      }}
      doneText={t('netBridgeMng.saveNetworkSuccess')}
    >
      <Segments
        value={form.ipType}
        onChange={(ipType) => change({ ipType })}
        options={[
          { value: 'static', label: t('netBridgeMng.staticIp') },
          { value: 'dynamic', label: t('netBridgeMng.dynamicIp') },
        ]}
      />
      {form.ipType === 'dynamic' ? (
        <Card>
          <Text style={type.text}>{t('netBridgeMng.ensureDhcpServiceAvailable')}</Text>
          <Text style={type.note}>{t('netBridgeMng.noPasswordRequired')}</Text>
        </Card>
      ) : (
        <Card>
          <Field label={t('createNet.ipAddr')} help={t('netBridgeMng.setSameNetworkBridge')} error={errorOf('ip')}>
            <Input {...inputPropsOf('ip', 'netBridgeMng.forExampleAs19210')} onFocus={suggestAddress} />
          </Field>
          <Field label={t('createNet.netmask')} error={errorOf('mask')}>
            <Input {...inputPropsOf('mask', 'netBridgeMng.forExampleAs2550')} />
          </Field>
          <Field label={t('netBridgeMng.defaultGateway')} error={errorOf('gateway')}>
            <Input
              {...inputPropsOf('gateway', 'netBridgeMng.forExampleAs1921')}
              onFocus={() => changeAndFitGateway({})}
            />
          </Field>
          <Field label="DNS" error={errorOf('dns')}>
            <Input
              value={typedForm.dns}
              onChangeText={(dns) => change({ dns: dns.trimStart() })}
              placeholder={t('netBridgeMng.multipleSeparatedBySpaces')}
            />
          </Field>
        </Card>
      )}
    </LinkForm>
  );
}
