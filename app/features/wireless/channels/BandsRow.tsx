import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { LongRows } from '#/components/screen/LongRows';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';

/** As wide as "149 → 40". */
const CELL_WIDTH = 76;
/** A narrower screen needs the room for the names. */
const PICTURE_MIN_WIDTH = 360;

type Props = { device: { serialNumber: string; deviceType?: string }; low: ReactNode; high: ReactNode };

/** Shows an access point in a table, with a cell for its 2.4 GHz radio (`low`) and one for its 5 GHz radio (`high`). */
export function BandsRow({ device, low, high }: Props) {
  const { devname } = transformDeviceInfo(device);
  const hasRoom = useWindowDimensions().width >= PICTURE_MIN_WIDTH;
  return (
    <Row
      title={
        <View style={[styles.row, !hasRoom && styles.low]}>
          {hasRoom ? (
            <Image source={deviceTypeImg(device.deviceType ?? '')} resizeMode="contain" style={styles.picture} />
          ) : null}
          <View style={styles.device}>
            <Text style={type.label}>{devname}</Text>
            {hasRoom ? <Text style={type.note}>{device.serialNumber}</Text> : null}
          </View>
          <View style={styles.cell}>{low}</View>
          <View style={styles.cell}>{high}</View>
        </View>
      }
      // Beside the cells, the number would break.
      note={hasRoom ? undefined : device.serialNumber}
    />
  );
}

const BandsHead = () => (
  <View style={[styles.row, styles.head]} aria-hidden>
    <Text style={[type.note, styles.device]}>{I18n.t('optimizeNet.onlineDevice')}</Text>
    <Text style={[type.note, styles.cell]}>{I18n.t('optimizeNet.channel2')}</Text>
    <Text style={[type.note, styles.cell]}>{I18n.t('optimizeNet.channel5')}</Text>
  </View>
);

type ListProps<T> = {
  data: T[];
  /** Above the table; scrolls with it. */
  above: ReactNode;
  renderRow: (item: T) => ReactNode;
  onRefresh?: () => void;
};

/** The table of access points. Only visible rows are drawn. */
export const BandsList = <T extends { serialNumber: string }>({ above, onRefresh, ...list }: ListProps<T>) => (
  <LongRows
    {...list}
    keyExtractor={({ serialNumber }) => serialNumber}
    refreshing={onRefresh && false}
    onRefresh={onRefresh}
    ListHeaderComponent={<View style={styles.above}>{above}</View>}
    head={<BandsHead />}
  />
);

const styles = StyleSheet.create({
  above: { gap: space.m, paddingBottom: space.m },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  low: { alignItems: 'flex-start' },
  head: { paddingHorizontal: space.l, paddingTop: space.m, paddingBottom: space.s },
  picture: { width: 32, height: 32 },
  device: { flex: 1, minWidth: 0 },
  cell: { width: CELL_WIDTH },
});
