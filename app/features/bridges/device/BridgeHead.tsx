import { StyleSheet, Text, View } from 'react-native';
import { DeviceCard } from '#/components/device/DeviceCard';
import { SignalBars } from '#/components/screen/SignalBars';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { macText } from '#/core/helpers/mac';
import { I18n, withUnit } from '#/core/text/I18n';
import { versionLabel } from '#/features/upgrade';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { isHead } from '../access/bridgeNames';
import { channelUse, formatTime, rssiLevel } from './bridgeFigures';

const Signal = ({ rssi, tx_speed }: BridgeDetail) => {
  const level = rssiLevel(rssi);
  return (
    <View aria-label={I18n.t('netBridgeMng.signal')} style={styles.signal}>
      {level ? <SignalBars level={level} of={4} /> : null}
      <Text style={type.label}>{level ? withUnit(`${rssi}`, 'dBm') : '–'}</Text>
      <Text style={type.text}>{tx_speed ? withUnit(tx_speed, 'Mbps') : ''}</Text>
    </View>
  );
};

type Props = { bridge: BridgeDetail; mayUpgrade: boolean };

/**
 * Shows the model, state and firmware of a wireless bridge and, if it is at the cameras' end of the link, its signal.
 */
export function BridgeHead({ bridge, mayUpgrade }: Props) {
  const t = I18n.t;
  const { dev_type, mac, sn, onlineTime, softversion, channf, chutil } = bridge;
  const atHead = isHead(bridge);
  return (
    <DeviceCard
      model={dev_type}
      title={t('netBridgeMng.brige_', { model: dev_type })}
      badge={<StatusBadge tone="primary" text={t(atHead ? 'netBridgeMng.videoSide' : 'netBridgeMng.cameraEnd')} />}
      facts={[
        [t('netBridgeMng.runTime'), onlineTime === undefined ? undefined : formatTime(Number(onlineTime))],
        ['MAC', mac && macText(mac)],
        // The noise on the channel, and how busy it is.
        [
          t('netBridgeMng.useRatio'),
          channf === undefined ? undefined : `${withUnit(channf, 'dBm')} / ${channelUse(chutil)}`,
        ],
        [t('netBridgeMng.serial'), sn],
        [
          t('netBridgeMng.softwareVersion'),
          versionLabel(softversion),
          mayUpgrade ? <StatusBadge key="new" tone="warning" text={t('netBridgeMng.canUpgrade')} /> : null,
        ],
      ]}
    >
      {atHead ? null : <Signal {...bridge} />}
    </DeviceCard>
  );
}

const styles = StyleSheet.create({ signal: { flexDirection: 'row', alignItems: 'center', gap: space.xs } });
