import { StyleSheet, Text, View } from 'react-native';
import { Text as SvgText } from 'react-native-svg';
import { Pie } from '#/components/chart/Pie';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { useChartFocus } from './chartFocus';
import { figureOf } from './figureOf';

const looks = {
  large: { radii: {}, fontSize: 16, free: '#44546F', used: '#D8434B', digits: 0 },
  small: {
    radii: { iRadius: 25, rRadius: 35, focusIRadis: 25, focusRRadius: 35 },
    fontSize: 10,
    free: Colors.line2,
    used: '#6EA4F7',
    digits: 1,
  },
};

type Props = {
  kind: 'memory' | 'cpu';
  /** Percent, as the cloud gives it. */
  rate: unknown;
  look: keyof typeof looks;
};

/**
 * A pie chart that shows how much of a device's memory or processor is in use, or that this isn't known. `look`: its
 * size and colours.
 */
export function UsagePie({ kind, rate: reportedRate, look }: Props) {
  const t = I18n.t;
  const rate = figureOf(reportedRate);
  const { radii, fontSize, free, used, digits } = looks[look];
  const name = t(`devDetailIntl.${kind}Usage`);
  const noData = t('devDetailIntl.noData');
  const focus = useChartFocus(`${kind}Usage`);
  const slices =
    rate === undefined
      ? [{ label: noData, value: 100, color: Colors.line2 }]
      : [
          { label: t(`devDetailIntl.${kind}Free`), value: Number((100 - rate).toFixed(digits)), color: free },
          { label: name, value: rate, color: used },
        ];
  return (
    <View style={styles.pie}>
      <Pie
        {...radii}
        {...focus}
        addons={
          <SvgText
            textAnchor="middle"
            y={fontSize / 3}
            fontSize={rate === undefined ? 10 : fontSize}
            fontWeight="700"
            fill={Colors.text2}
          >
            {rate === undefined ? noData : withUnit(rate, '%', digits)}
          </SvgText>
        }
      >
        {slices.map(({ label, value, color }) => (
          <Pie.Value key={color} value={value} color={color}>
            {label}
          </Pie.Value>
        ))}
      </Pie>
      <Text style={type.note}>{name}</Text>
    </View>
  );
}

const styles = StyleSheet.create({ pie: { alignItems: 'center', gap: space.xs } });
