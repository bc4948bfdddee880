/*
 * Shows progress bars that move by a timer or by a button. `NumberedProgress` takes `percent` out
 * of the props because it needs it twice, for the bar and for the number, and both start from 0 if
 * it is missing. The other props are spread after the accessibility label, so a label given by the
 * caller wins over the one from the hook.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Button } from '../kit/Button';
import { Progress } from '../kit/Progress';
import { useControlName } from '../screen/fieldContext';
import { space, type } from '../theme';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * Taken from the component's own parameter, so the wrapper accepts whatever `Progress` accepts.
 */
type Props = Parameters<typeof Progress>[0];

/** A progress bar with its number. */
const NumberedProgress = ({ percent = 0, ...progress }: Props) => (
  <View style={styles.row}>
    <View style={styles.bar}>
      <Progress percent={percent} accessibilityLabel={useControlName()} {...progress} />
    </View>
    <Text style={type.note}>{percent} %</Text>
  </View>
);

/** Shows progress bars. The first two move after two seconds. */
export default function ProgressDemo() {
  // Drives the first two bars together, so that the same jump from 30 to 90 can be seen with and
  // without easing.
  const [movingPercent, setMovingPercent] = useState(30);
  // Goes 40, 50 and so on up to 100, and the next press starts again at 0.
  const [countedPercent, setCountedPercent] = useState(40);
  // The empty dependency list makes this run once after mounting, not after each change of the
  // percentage.
  useEffect(() => {
    const timer = setTimeout(() => setMovingPercent(90), 2000);
    // Stops the timer if the user leaves within the two seconds, so no state is set after that.
    return () => clearTimeout(timer);
  }, []);
  return (
    <DemoScreen title={words('Progress', '进度条')}>
      <Sample title={words('Moving', '动画')}>
        <NumberedProgress percent={movingPercent} />
      </Sample>
      <Sample title={words('Own look, no motion', '自定义样式，无动画')}>
        <NumberedProgress percent={movingPercent} easing={false} style={styles.white} barStyle={styles.red} />
      </Sample>
      <Sample title={words('By hand', '手动')}>
        <NumberedProgress percent={countedPercent} />
        <Button type="primary" onPress={() => setCountedPercent(countedPercent >= 100 ? 0 : countedPercent + 10)}>
          {words('Ten more', '增加 10')}
        </Button>
      </Sample>
    </DemoScreen>
  );
}

/**
 * `bar` takes the width that the number leaves free, so the bar gets a little shorter as the
 * number gains a digit.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  bar: { flex: 1 },
  white: { backgroundColor: Colors.white },
  red: { height: 8, backgroundColor: Colors.danger5 },
});
