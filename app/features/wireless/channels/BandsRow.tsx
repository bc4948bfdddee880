import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';

/** As wide as "149 → 40". */
const CELL = 76;
/** A narrower screen needs the room for the names. */
const WITH_PICTURE = 360;

type Props = { device: { serialNumber: string; deviceType?: string }; low: ReactNode; high: ReactNode };

/** An access point with a cell for each band, in a table under a `BandsHead`. */
export function BandsRow({ device, low, high }: Props) {
  const { devname } = transformDeviceInfo(device);
  const hasRoom = useWindowDimensions().width >= WITH_PICTURE;
  return (
    <Row
      title={
        <View style={styles.row}>
          {hasRoom ? (
            <Image source={deviceTypeImg(device.deviceType ?? '')} resizeMode="contain" style={styles.picture} />
          ) : null}
          <View style={styles.device}>
            <Text style={type.label}>{devname}</Text>
            <Text style={type.note}>{device.serialNumber}</Text>
          </View>
          <View style={styles.cell}>{low}</View>
          <View style={styles.cell}>{high}</View>
        </View>
      }
    />
  );
}

export const BandsHead = () => (
  <View style={[styles.row, styles.head]} aria-hidden>
    <Text style={[type.note, styles.device]}>{I18n.t('optimizeNet.onlineDevice')}</Text>
    <Text style={[type.note, styles.cell]}>{I18n.t('optimizeNet.channel2')}</Text>
    <Text style={[type.note, styles.cell]}>{I18n.t('optimizeNet.channel5')}</Text>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  head: { paddingHorizontal: space.l },
  picture: { width: 32, height: 32 },
  device: { flex: 1, minWidth: 0 },
  cell: { width: CELL },
});
