import { Text } from 'react-native';
import { DeviceCard } from '#/components/device/DeviceCard';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

const states: Record<string, string | undefined> = {
  ON: 'devDetailIntl.on',
  OFF: 'devDetailIntl.off',
  NEVER_ONLINE: 'devDetailIntl.neverOn',
};

type Props = {
  /** As it is now. */
  device: DeviceRecord;
  /** Further texts below the model. */
  lines?: string[];
};

/** A card with a device's picture and model, and whether it is online. */
export function DeviceHeader({ device, lines = [] }: Props) {
  const t = I18n.t;
  const { productClass, onlineStatus } = device;
  const state = states[onlineStatus];
  return (
    <DeviceCard
      model={productClass}
      title={plainModel(productClass ?? '') || t('devDetailIntl.unknownModel')}
      badge={state && <StatusBadge tone={onlineStatus === 'ON' ? 'success' : 'danger'} text={t(state)} />}
    >
      {lines.map((line) => (
        <Text key={line} selectable style={type.note}>
          {line}
        </Text>
      ))}
    </DeviceCard>
  );
}
