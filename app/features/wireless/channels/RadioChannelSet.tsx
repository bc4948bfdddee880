import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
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
import { atDevice } from '#/model/onSite/deviceSession';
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

/** What the user has changed: the other values may be a colleague's by now. */
type Changed = Partial<RadioValues>;

const saveOnSite = (network: NetworkRecord, item: DeviceRecord, changed: Changed) =>
  atDevice(
    { network, item },
    async (host, sid) => {
      const isSet = await kestroDevRadioSet(host, sid, {
        type: '2.4G',
        channel: changed.channel24,
        txpower: changed.txpower24,
        type5g: '5G',
        channel5g: changed.channel5,
        txpower5g: changed.txpower5,
      });
      if (!isSet) throw new Error(I18n.t('utils.deviceRefused'));
    },
    true,
  );

const saveThroughCloud = async (network: NetworkRecord, { serialNumber: sn }: DeviceRecord, changed: Changed) => {
  const { channel24: channel2g, txpower24: power2g, channel5: channel5g, txpower5: power5g } = changed;
  const radio = { sn, channel2g, power2g, channel5g, power5g };
  await withTenant(network, () => _saveRadioChannelPower(network, { radioList: [radio] }));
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
  const changed: Changed = Object.fromEntries(
    Object.entries(values).filter(([field, value]) => value !== before[field as Field]),
  );
  const save = useWrite(
    () => (fromNimbo ? saveThroughCloud : saveOnSite)(network, item, changed),
    ['radios', network.lnid],
    () => {
      parentRefresh?.(values.channel24, values.txpower24, values.channel5, values.txpower5);
      back(route);
    },
    `radio ${item.serialNumber}`,
  );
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
        <Button type="primary" loading={save.isBusy} disabled={!Object.keys(changed).length} onPress={() => save.run()}>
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
