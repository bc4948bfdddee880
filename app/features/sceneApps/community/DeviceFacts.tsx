import { StyleSheet, Text, View } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { CommunityDevice, CommunityKind } from '#/services/cloud/smartCommunity';
import { deviceState } from './deviceState';

const icons: Record<CommunityKind, string> = { building: 'menjin', monitor: 'camera1', gate: 'gate' };

/** Shows a device's name, state and address. */
export const DeviceFacts = ({ kind, device }: { kind: CommunityKind; device: CommunityDevice }) => {
  const t = I18n.t;
  const { tone, name } = deviceState(device);
  return (
    <Rows
      head={
        <View style={styles.head}>
          <IconTile name={icons[kind] ?? 'terminal'} size={56} />
          <View style={styles.names}>
            <Text role="heading" style={type.header}>
              {device.deviceName || '--'}
            </Text>
            <StatusBadge text={name} tone={tone} style={styles.state} />
          </View>
        </View>
      }
    >
      <Row title={t('SmartCommunity.address')} value={device.deviceIp || '--'} />
      {device.roomNum ? <Row title={t('SmartCommunity.flat')} value={device.roomNum} /> : null}
    </Rows>
  );
};

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  names: { flex: 1, gap: space.xs },
  state: { alignSelf: 'flex-start' },
});
