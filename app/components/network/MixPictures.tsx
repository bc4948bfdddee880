import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { IconTile } from '../screen/IconTile';
import { StatusBadge } from '../screen/StatusBadge';
import { space, type } from '../theme';

const GreenLine = () => <View style={styles.line} />;

const Labelled = ({ icon, text }: { icon: string; text: string }) => (
  <View style={styles.device}>
    <IconTile name={icon} size={56} round />
    <Text style={type.note}>{text}</Text>
  </View>
);

const kuma = () => I18n.t('mixScene.kuma');
const vanlo = () => I18n.t('mixScene.vanlo');

/** A Kuma device, marked as not supported. */
export const KumaDeviceWithTip = ({ deviceTitle, deviceTip }: { deviceTitle: string; deviceTip?: string }) => (
  <View style={styles.column}>
    <GreenLine />
    <View style={styles.frame}>
      <IconTile name="switch_new" size={48} round />
      <View style={styles.words}>
        <Text style={type.name}>{deviceTitle}</Text>
        {deviceTip ? <Text style={type.note}>{deviceTip}</Text> : null}
      </View>
      <StatusBadge tone="danger" text={I18n.t('common.notSupport')} />
    </View>
    <GreenLine />
  </View>
);

export const TwoAccessPoints = () => (
  <View style={styles.row}>
    <Labelled icon="ap" text={kuma()} />
    <Labelled icon="ap" text={vanlo()} />
  </View>
);

export const TwoDevices = () => (
  <View style={styles.row}>
    <Labelled icon="switch_new" text={kuma()} />
    <Labelled icon="switch_new" text={vanlo()} />
  </View>
);

export const HomeRouterExchange = () => (
  <View style={styles.row}>
    <Labelled icon="wuxianluyou" text={I18n.t('utils.homeRouter')} />
    <Iconfont name="cuowu" size={40} color={Colors.danger5} />
    <Labelled icon="direction-twoway" text={I18n.t('mixScene.vanloOrKuma')} />
  </View>
);

const styles = StyleSheet.create({
  column: { alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: space.xl },
  line: { width: 3, height: 20, borderRadius: 2, backgroundColor: Colors.success5 },
  device: { alignItems: 'center', gap: space.xs },
  frame: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    padding: space.m,
    borderWidth: 1,
    borderColor: Colors.line2,
    borderRadius: 14,
  },
  words: { flex: 1 },
});
