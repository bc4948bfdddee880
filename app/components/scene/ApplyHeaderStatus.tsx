import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { numberText } from '#/core/text/I18n';
import { Card } from '../screen/Card';
import { space, type } from '../theme';

/** A figure, or a state in a word. No two have the same `txt`. */
export type ApplyStatusItem = {
  txt: string;
  value: number | string;
  /** Only for figures. */
  unit?: string;
  /** Of the value. */
  styles?: StyleProp<TextStyle>;
};

/** How a programme of the network is doing, at the head of its card. */
export const ApplyHeaderStatus = ({ applyStatusData }: { applyStatusData: ApplyStatusItem[] }) => (
  <Card style={styles.card}>
    {applyStatusData.map(({ txt, value, unit, styles: valueStyle }) => (
      <View key={txt} style={styles.item}>
        <Text style={styles.name}>{txt}</Text>
        <Text style={type.note}>
          <Text style={[typeof value === 'number' ? type.title : type.name, valueStyle]}>
            {typeof value === 'number' ? numberText(value) : value}
          </Text>
          {typeof value === 'number' && unit ? `\u00a0${unit}` : ''}
        </Text>
      </View>
    ))}
  </Card>
);

const styles = StyleSheet.create({
  card: { flexDirection: 'row', paddingHorizontal: space.s },
  item: { flex: 1, alignItems: 'center', justifyContent: 'space-between', gap: 6 },
  name: { ...type.note, textAlign: 'center' },
});
