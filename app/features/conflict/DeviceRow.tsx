import { Image, StyleSheet, Text, View } from 'react-native';
import { hairline, size, space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { modelsByType } from '#/model/catalog/models';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { ConflictDevice } from '#/model/conflict/ConflictDevice';

const series: Record<string, string> = { KIV: 'KIV', kiv: 'KIV', VUX: 'VU', vux: 'VU' };

const typeLabel = (deviceType: string): string => {
  const name = series[deviceType];
  return name ? `${name} ${I18n.t('common.serials')}` : deviceType;
};

/** The cloud names the product type, devices their model; a type is shown as its first model. */
const pictureOf = (deviceType: string) => {
  const models: Record<string, readonly string[]> = modelsByType;
  return deviceTypeImg(models[deviceType.toUpperCase()]?.[0] ?? deviceType);
};

type Props = { device: ConflictDevice; notes: string[] };

/** A device with its picture and type; it stands in a `Rows` card. */
export const DeviceRow = ({ device, notes }: Props) => (
  <View style={styles.row}>
    <Image source={pictureOf(device.deviceType)} resizeMode="contain" style={styles.picture} />
    <View style={styles.lines}>
      <Text style={type.name}>{typeLabel(device.deviceType)}</Text>
      {notes.map((note) => (
        <Text key={note} style={type.note}>
          {note}
        </Text>
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: {
    ...hairline,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    minHeight: size.row,
    marginHorizontal: space.l,
    paddingVertical: space.m,
  },
  picture: { width: 44, height: 44 },
  lines: { flex: 1, gap: 1 },
});
