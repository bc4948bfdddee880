import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  status: string;
  isNormal: boolean;
  totalNum: number;
};

/** Shows whether all is well in a project of wireless bridges (`status`, in words), and the number of its bridges. */
export const BridgeStatusHeader = ({ status, isNormal, totalNum }: Props) => (
  <Card>
    <View style={styles.parts}>
      <View style={[styles.part, styles.wide]}>
        <Text style={type.note}>{I18n.t('netBridgeMng.projectStatus')}</Text>
        <View style={styles.status}>
          <Text style={[styles.value, !isNormal && styles.unusual]}>{status}</Text>
          {isNormal ? null : <View style={styles.dot} />}
        </View>
      </View>
      <View style={styles.part}>
        <Text style={type.note}>{I18n.t('netBridgeMng.bridgeNum')}</Text>
        <Text style={styles.value}>{totalNum}</Text>
      </View>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  parts: { flexDirection: 'row', gap: space.l },
  part: { gap: 2 },
  wide: { flex: 1 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  value: { ...type.title, flexShrink: 1 },
  unusual: { color: Colors.danger5 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Colors.danger5 },
});
