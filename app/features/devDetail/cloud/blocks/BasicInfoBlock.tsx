import type { ReactNode } from 'react';
import { Card } from '#/components/screen/Card';
import { textOf } from '#/core/helpers/data';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { InfoFields } from './InfoFields';

const configStatusOf = ({ confSyncTypeDesc }: DeviceRecord) => {
  const state = textOf(confSyncTypeDesc);
  const key = `devDetailIntl.configStatusType.${state}`;
  const text = state && I18n.t(key);
  // The cloud may know states that have no text yet.
  return text === key ? state : text;
};

const ssidsOf = ({ ssidList }: DeviceRecord) =>
  Array.isArray(ssidList) ? listed(ssidList.map(({ ssid = '' }: { ssid?: string }) => ssid)) : '';

const values = {
  sn: (device) => device.serialNumber,
  ipLocal: (device) => device.localIp,
  ipPublic: (device) => device.cpeIp,
  configStatus: configStatusOf,
  mac: (device) => macText(device.mac ?? ''),
  model: (device) => device.productClass,
  ssid: ssidsOf,
  hardwareVersion: (device) => device.hardwareVersion,
  firmware: (device) => device.softwareVersion,
} satisfies Record<string, (device: DeviceRecord) => unknown>;

export type BasicField = keyof typeof values;

type Props = {
  /** As it is now. */
  device: DeviceRecord;
  /** In the order in which they are shown. */
  fields: BasicField[];
  /** Below the fields. */
  children?: ReactNode;
};

export const BasicInfoBlock = ({ device, fields, children }: Props) => (
  <Card title={I18n.t('devDetailIntl.deviceBasicInfo')}>
    <InfoFields
      fields={fields.map((name) => ({ label: I18n.t(`devDetailIntl.${name}`), value: values[name](device) }))}
    />
    {children}
  </Card>
);
