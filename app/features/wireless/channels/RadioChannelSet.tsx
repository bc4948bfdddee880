import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askDevicePassword } from '#/components/overlay/askDevicePassword';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _saveRadioChannelPower } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { kestroDevRadioSet } from '#/services/device/radio';
import { channelText } from './channelLists';
import { offeredTo, readOffer, readOfferOnSite } from './channelOffer';

/** Channels and powers as text; empty where the device has no such radio. */
export type RadioValues = Record<'channel24' | 'txpower24' | 'channel5' | 'txpower5', string>;

type Field = keyof RadioValues;

const powers: Record<string, string> = { 100: 'ratio.powerHigh', 75: 'ratio.powerMiddle', 50: 'ratio.powerLow' };
const shown = (field: Field, value: string) => {
  const power = field.startsWith('txpower') && powers[value];
  return power ? I18n.t(power) : channelText(value);
};

const saveOnSite = async (network: NetworkRecord, item: DeviceRecord, values: RadioValues) => {
  const address = `${item.ip ?? item.localIp ?? ''}`;
  const ask = () => askDevicePassword(I18n.t('createNet.needCorrectDevicePwd'));
  const login = await openWithPassword(network, deviceAt(address).open, ask);
  if (!login) return false;
  const isSet = await kestroDevRadioSet(address, login.opened, {
    type: '2.4G',
    channel: values.channel24,
    txpower: values.txpower24,
    type5g: '5G',
    channel5g: values.channel5,
    txpower5g: values.txpower5,
  });
  if (!isSet) throw new Error(I18n.t('utils.deviceRefused'));
  return true;
};

const saveThroughCloud = async (network: NetworkRecord, { serialNumber: sn }: DeviceRecord, values: RadioValues) => {
  const radio = Object.fromEntries(
    Object.entries({
      channel2g: values.channel24,
      power2g: values.txpower24,
      channel5g: values.channel5,
      power5g: values.txpower5,
    }).filter(([, value]) => value),
  );
  await withTenant(network, () => _saveRadioChannelPower(network, { radioList: [{ sn, ...radio }] }));
  return true;
};

/** The channel and power of one device's radios. */
export default function RadioChannelSet({ route }: ScreenProps<'RadioChannelSet'>) {
  const { network, item, fromNimbo, parentState, parentRefresh } = route.params;
  const { unableSetType = '', channel24, txpower24, channel5, txpower5 } = parentState;
  const before: RadioValues = { channel24, txpower24, channel5, txpower5 };
  const [values, setValues] = useState(before);
  const [picking, setPicking] = useState<Field>();
  useHeader({ title: I18n.t('netInfo.setChannelAndPower'), subtitle: transformDeviceInfo(item, fromNimbo).devname });
  const read = useRead(['channels', network.lnid, `${fromNimbo}`], () =>
    (fromNimbo ? readOffer : readOfferOnSite)(network),
  );
  const save = useWrite(
    () => (fromNimbo ? saveThroughCloud : saveOnSite)(network, item, values),
    ['radios', network.lnid],
    (isSaved) => {
      if (!isSaved) return;
      parentRefresh?.(values.channel24, values.txpower24, values.channel5, values.txpower5);
      back(route);
    },
    `radio ${item.serialNumber}`,
  );
  const isChanged = (Object.keys(before) as Field[]).some((field) => values[field] !== before[field]);
  const choices = (field: Field): string[] => {
    if (field.startsWith('txpower')) return ['100', '75', '50'];
    const model = item.productClass || `${item.deviceType ?? ''}`;
    return read.data ? offeredTo(read.data, model)[field === 'channel24' ? 'low' : 'high'] : [];
  };
  const titleOf = (field: Field) => I18n.t(field.startsWith('txpower') ? 'netInfo.transmitPower' : 'common.channel');

  const radio = (name: string, fields: [Field, Field]) => {
    if (!values[fields[0]] && !values[fields[1]]) return null;
    const isLocked = unableSetType.includes(name.slice(0, 1));
    return (
      <Rows title={name} note={isLocked ? I18n.t('netInfo.radioServesUplink') : undefined}>
        {fields.map((field) => (
          <Row
            key={field}
            title={titleOf(field)}
            value={shown(field, values[field]) || '–'}
            disabled={isLocked}
            onPress={isLocked ? undefined : () => setPicking(field)}
          />
        ))}
      </Rows>
    );
  };

  return (
    <Screen
      foot={
        <Button type="primary" loading={save.isBusy} disabled={!isChanged} onPress={() => save.run()}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Reading read={read} failure={I18n.t('netInfo.getRadioListFailed')}>
        {() => (
          <>
            {radio('2.4 GHz', ['channel24', 'txpower24'])}
            {radio('5 GHz', ['channel5', 'txpower5'])}
            <Notice tone="primary" text={I18n.t('optimizeNet.briefLossNote')} />
          </>
        )}
      </Reading>
      <ListPickerModal
        isOpen={!!picking}
        modalTitle={picking && titleOf(picking)}
        initItem={picking && shown(picking, values[picking])}
        dataList={picking ? choices(picking).map((value) => shown(picking, value)) : []}
        onCloseModal={(confirmed, choice) => {
          const chosen = picking && choice && choices(picking)[choice.scrollIndex];
          if (confirmed && chosen) setValues((now) => ({ ...now, [picking]: chosen }));
          setPicking(undefined);
        }}
      />
    </Screen>
  );
}
