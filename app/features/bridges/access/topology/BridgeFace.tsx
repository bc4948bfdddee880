import { Image, StyleSheet, Text, View } from 'react-native';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { getPykDeviceHostName } from '../bridgeNames';

/** A bridge as one of several in a row: its picture over its name, or with `aside` beside it. */
export const BridgeFace = ({ device, aside }: { device: WdsPairDevice; aside?: boolean }) => (
  <View style={aside ? styles.aside : styles.face}>
    <Image source={deviceTypeImg(device.dev_type)} resizeMode="contain" style={styles.picture} />
    <View style={aside ? styles.words : styles.centred}>
      <Text numberOfLines={2} style={[styles.name, !aside && styles.middle]}>
        {getPykDeviceHostName(device)}
      </Text>
      {device.isCurrentConnect ? <StatusBadge text={I18n.t('createNet2.selfConnection')} tone="primary" /> : null}
    </View>
  </View>
);

const styles = StyleSheet.create({
  face: { width: 96, alignItems: 'center', gap: space.xs },
  aside: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: 48 },
  picture: { width: 44, height: 44 },
  words: { flex: 1, minWidth: 0, alignItems: 'flex-start', gap: 2 },
  centred: { alignItems: 'center', gap: 2 },
  name: type.text,
  middle: { textAlign: 'center' },
});
