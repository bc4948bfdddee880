import { StyleSheet, Text } from 'react-native';
import Svg, { Polyline } from 'react-native-svg';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { numberText } from '#/core/text/I18n';

const WIDTH = 100;
const HEIGHT = 32;

const pointsOf = (rates: number[]) => {
  const highestRate = Math.max(...rates) || 1;
  return rates.map(
    (rate, index) => `${(index * WIDTH) / (rates.length - 1 || 1)},${HEIGHT - 1 - (rate / highestRate) * (HEIGHT - 2)}`,
  );
};

/** `rates`: the first rates of the test. */
type Props = { label: string; speed?: number; rates: number[] };

/**
 * Shows the speed of the Internet connection in one direction, up or down, and draws the measured `rates` as a curve.
 */
export const SpeedFigure = ({ label, speed, rates }: Props) => (
  <Card style={styles.card}>
    <Text style={type.note}>{label}</Text>
    <Text style={type.figure}>{speed === undefined ? '–' : numberText(speed, 2)}</Text>
    <Text style={type.note}>Mbps</Text>
    <Svg
      width="100%"
      height={HEIGHT}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      style={styles.curve}
      aria-hidden
    >
      <Polyline
        points={pointsOf(rates).join(' ')}
        fill="none"
        stroke={Colors.primary5}
        strokeWidth={2}
        vectorEffect="non-scaling-stroke"
      />
    </Svg>
  </Card>
);

const styles = StyleSheet.create({ card: { flex: 1, gap: 2 }, curve: { marginTop: space.s } });
