import { StyleSheet, Text, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Card } from '../screen/Card';
import { space, type } from '../theme';

/** One of the parts that make up a whole. */
export type RunStatItem = { txt: string; count: number; color: string; unit?: string };

/** A card with a bar whose coloured parts are as long as their counts, and below it the name and count of each part. */
export const RunstatisticsData = ({ statisticsArray = [] }: { statisticsArray?: RunStatItem[] }) => (
  <Card title={I18n.t('sceneApply.runingData')}>
    <View style={styles.bar}>
      {statisticsArray.map(({ txt, count, color }) => (
        <View key={txt} style={{ flexGrow: count, backgroundColor: color }} />
      ))}
    </View>
    <View style={styles.legend}>
      {statisticsArray.map(({ txt, count, color, unit }) => (
        <View key={txt} style={styles.part}>
          <View style={styles.name}>
            <View style={[styles.sign, { backgroundColor: color }]} />
            <Text style={type.note}>{txt}</Text>
          </View>
          <Text style={type.note}>
            <Text style={type.title}>{count}</Text>
            {unit ? ` ${unit}` : ''}
          </Text>
        </View>
      ))}
    </View>
  </Card>
);

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', height: 8, borderRadius: 4, overflow: 'hidden' },
  legend: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: space.m },
  part: { gap: 2 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  sign: { width: 6, height: 6 },
});
