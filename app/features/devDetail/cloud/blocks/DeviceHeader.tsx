import { Image, StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

const states: Record<string, string | undefined> = {
  ON: 'devDetailIntl.on',
  OFF: 'devDetailIntl.off',
  NEVER_ONLINE: 'devDetailIntl.neverOn',
};

type Props = {
  /** As it is now. */
  device: DeviceRecord;
  /** Under the model. */
  lines?: string[];
};

/** What the device is, and whether it is there. */
export function DeviceHeader({ device, lines = [] }: Props) {
  const t = I18n.t;
  const { productClass, onlineStatus } = device;
  const state = states[onlineStatus];
  return (
    <Card style={styles.card}>
      <Image source={deviceTypeImg(productClass)} resizeMode="contain" style={styles.picture} />
      <View style={styles.words}>
        <View style={styles.model}>
          <Text style={type.title}>{plainModel(productClass ?? '') || t('devDetailIntl.unknownModel')}</Text>
          {state ? <StatusBadge tone={onlineStatus === 'ON' ? 'success' : 'danger'} text={t(state)} /> : null}
        </View>
        {lines.map((line) => (
          <Text key={line} selectable style={type.note}>
            {line}
          </Text>
        ))}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  picture: { width: 60, height: 60 },
  words: { flex: 1, gap: 2 },
  model: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
});
