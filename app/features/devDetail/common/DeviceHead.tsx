import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { hairline, space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { formatMac } from '#/core/helpers/mac';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

type Props = { device: DeviceRecord; fromNimbo: boolean; isRestarting: boolean };

const State = ({ online, isRestarting }: { online: string; isRestarting: boolean }) => {
  if (isRestarting) return <StatusBadge tone="primary" text={I18n.t('devDetail.restarting')} />;
  return online === 'ON' ? (
    <StatusBadge tone="success" text={I18n.t('common.online')} />
  ) : (
    <StatusBadge tone="danger" text={I18n.t('common.offline')} />
  );
};

/** What a device is, and whether it is there. */
export function DeviceHead({ device, fromNimbo, isRestarting }: Props) {
  const t = I18n.t;
  const shown = transformDeviceInfo(device, fromNimbo);
  const facts = [
    ['IP', shown.ipAddrT || device.localIp],
    ['MAC', formatMac(shown.macT).toUpperCase()],
    [t('devDetail.firmware'), shown.softwareT.split(',')[0]],
    [t('devDetail.serial'), shown.serialNumberT],
  ];
  return (
    <Card>
      <View style={styles.head}>
        <Image source={deviceTypeImg(shown.deviceTypeName)} resizeMode="contain" style={styles.picture} />
        <View style={styles.names}>
          <View style={styles.model}>
            <Text style={type.title}>{plainModel(shown.deviceTypeName)}</Text>
            <State online={shown.online} isRestarting={isRestarting} />
          </View>
          {shown.productName ? <Text style={type.text}>{shown.productName}</Text> : null}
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
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  picture: { width: 60, height: 60 },
  names: { flex: 1, gap: 2 },
  model: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  facts: { ...hairline, flexDirection: 'row', flexWrap: 'wrap', paddingTop: space.m, rowGap: space.m },
  fact: { width: '46%', paddingRight: space.xs },
  // A MAC or a serial number
  long: { width: '54%' },
});
