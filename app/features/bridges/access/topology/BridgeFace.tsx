import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { getPykDeviceHostName } from '../bridgeNames';

/** The widths of a face and of its picture. */
export const face = { width: 104, picture: 44 };

const Face = ({ picture, children }: { picture: ReactNode; children: ReactNode }) => (
  <View style={styles.face}>
    {picture}
    {children}
  </View>
);

/** A bridge's picture above its name. */
export const BridgeFace = ({ device }: { device: WdsPairDevice }) => (
  <Face picture={<Image source={deviceTypeImg(device.dev_type)} resizeMode="contain" style={styles.picture} />}>
    <Text numberOfLines={3} style={styles.name}>
      {getPykDeviceHostName(device)}
    </Text>
    {device.isCurrentConnect ? <StatusBadge text={I18n.t('createNet2.selfConnection')} tone="primary" /> : null}
  </Face>
);

/** Says why the bridge at the other end isn't found, and in which colour. */
export const missingEnd = (isRestarting?: boolean) =>
  isRestarting
    ? { text: I18n.t('devDetail.restarting'), colour: Colors.primary5 }
    : { text: I18n.t('netBridgeMng.otherEndMissing'), colour: Colors.danger5 };

/** Stands for a bridge that isn't found. */
export const MissingFace = ({ isRestarting }: { isRestarting?: boolean }) => (
  <Face
    picture={
      <View style={[styles.picture, styles.unknown]}>
        <Iconfont name="weizhi1" size={28} color={Colors.text3} />
      </View>
    }
  >
    <Text style={[styles.name, { color: missingEnd(isRestarting).colour }]}>{missingEnd(isRestarting).text}</Text>
  </Face>
);

const styles = StyleSheet.create({
  face: { width: face.width, alignItems: 'center', gap: space.xs },
  picture: { width: face.picture, height: face.picture },
  unknown: { borderRadius: radius.full, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.bg1 },
  name: { ...type.text, textAlign: 'center' },
});
