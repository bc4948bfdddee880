import { Text } from 'react-native';
import { DeviceCard } from '#/components/device/DeviceCard';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { macText } from '#/core/helpers/mac';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { versionLabel } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

type Props = {
  device: DeviceRecord;
  fromNimbo: boolean;
  isRestarting?: boolean;
  /** The device is offline because it installs firmware. */
  isUpdating?: boolean;
  /** Replaces the name of the device's type. */
  note?: string;
};

type BadgeProps = Pick<Props, 'isRestarting' | 'isUpdating'> & { online: string };

const OnlineBadge = ({ online, isRestarting, isUpdating }: BadgeProps) => {
  if (isRestarting) return <StatusBadge tone="primary" text={I18n.t('devDetail.restarting')} />;
  if (isUpdating && online !== 'ON') return <StatusBadge tone="primary" text={I18n.t('projectV2.updating')} />;
  return online === 'ON' ? (
    <StatusBadge tone="success" text={I18n.t('common.online')} />
  ) : (
    <StatusBadge tone="danger" text={I18n.t('common.offline')} />
  );
};

/** A card with a device's picture, model and addresses, and whether it is online, offline, restarting or being updated. */
export function DeviceHead({ device, fromNimbo, isRestarting, isUpdating, note }: Props) {
  const t = I18n.t;
  const info = transformDeviceInfo(device, fromNimbo);
  const kind = note ?? info.productName;
  return (
    <DeviceCard
      model={info.deviceTypeName}
      title={plainModel(info.deviceTypeName)}
      badge={<OnlineBadge online={info.online} isRestarting={isRestarting} isUpdating={isUpdating} />}
      folds
      facts={[
        ['IP', info.ipAddrT || device.localIp],
        ['MAC', macText(info.macT)],
        [t('devDetail.firmware'), versionLabel(info.softwareT)],
        [t('devDetail.serial'), info.serialNumberT],
      ]}
    >
      {kind ? <Text style={type.text}>{kind}</Text> : null}
    </DeviceCard>
  );
}
