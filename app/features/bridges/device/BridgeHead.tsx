import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { SignalBars } from '#/components/screen/SignalBars';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { hairline, space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { isHead } from '../access/bridgeNames';
import { channelUse, formatTime, rssiLevel } from './bridgeFigures';

type Props = { bridge: BridgeDetail; mayUpgrade: boolean };

/** What a bridge is, and at a far end how well it hears the other one. */
export function BridgeHead({ bridge, mayUpgrade }: Props) {
  const t = I18n.t;
  const { dev_type, mac, sn, rssi, tx_speed, onlineTime, softversion, channf, chutil } = bridge;
  const atHead = isHead(bridge);
  const level = atHead ? undefined : rssiLevel(rssi);
  const facts = [
    ['MAC', mac],
    ['SN', sn],
    [t('netBridgeMng.runTime'), onlineTime === undefined ? undefined : formatTime(Number(onlineTime))],
    [t('netBridgeMng.useRatio'), channf === undefined ? undefined : `${channf}dBm/${channelUse(chutil)}`],
  ];
  return (
    <Card>
      <View style={styles.head}>
        <Image source={deviceTypeImg(dev_type)} resizeMode="contain" style={styles.picture} />
        <View style={styles.names}>
          <Text style={type.title}>{t('netBridgeMng.brige_') + dev_type}</Text>
          <View style={styles.line}>
            <StatusBadge tone="primary" text={t(atHead ? 'netBridgeMng.videoSide' : 'netBridgeMng.cameraEnd')} />
            {atHead ? null : (
              <View aria-label={t('netBridgeMng.signal')} style={styles.signal}>
                {level ? <SignalBars level={level} of={4} /> : null}
                <Text style={type.label}>{level ? `${rssi}dBm` : '–'}</Text>
                <Text style={type.text}>{tx_speed ? `${tx_speed}Mbps` : ''}</Text>
              </View>
            )}
          </View>
        </View>
      </View>
      <View style={styles.facts}>
        {facts.map(([label, value], at) => (
          <View key={label} style={at % 2 ? styles.long : styles.fact}>
            <Text style={type.note}>{label}</Text>
            <Text selectable style={type.text}>
              {value || '–'}
            </Text>
          </View>
        ))}
        <View style={styles.whole}>
          <View style={styles.line}>
            <Text style={type.note}>{t('netBridgeMng.softwareVersion')}</Text>
            {mayUpgrade ? <StatusBadge tone="warning" text={t('netBridgeMng.canUpgrade')} /> : null}
          </View>
          <Text selectable style={type.text}>
            {softversion || '–'}
          </Text>
        </View>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  picture: { width: 60, height: 60 },
  names: { flex: 1, gap: space.xs },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  signal: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  facts: { ...hairline, flexDirection: 'row', flexWrap: 'wrap', paddingTop: space.m, rowGap: space.m },
  fact: { width: '50%', paddingRight: space.xs },
  long: { width: '50%' },
  whole: { width: '100%', gap: 2 },
});
