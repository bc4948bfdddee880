import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Button } from '../kit/Button';
import { Progress } from '../kit/Progress';
import { useControlName } from '../screen/fieldContext';
import { space, type } from '../theme';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

type Props = Parameters<typeof Progress>[0];

const WithFigure = ({ percent = 0, ...progress }: Props) => (
  <View style={styles.row}>
    <View style={styles.bar}>
      <Progress percent={percent} accessibilityLabel={useControlName()} {...progress} />
    </View>
    <Text style={type.note}>{percent} %</Text>
  </View>
);

export default function ProgressDemo() {
  const [moving, setMoving] = useState(30);
  const [pressed, setPressed] = useState(40);
  useEffect(() => {
    const timer = setTimeout(() => setMoving(90), 2000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <DemoScreen title={words('Progress', '进度条')}>
      <Sample title={words('Moving', '动画')}>
        <WithFigure percent={moving} />
      </Sample>
      <Sample title={words('Own look, no motion', '自定义样式，无动画')}>
        <WithFigure percent={moving} easing={false} style={styles.white} barStyle={styles.red} />
      </Sample>
      <Sample title={words('By hand', '手动')}>
        <WithFigure percent={pressed} />
        <Button type="primary" onPress={() => setPressed(pressed >= 100 ? 0 : pressed + 10)}>
          {words('Ten more', '增加 10')}
        </Button>
      </Sample>
    </DemoScreen>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  bar: { flex: 1 },
  white: { backgroundColor: Colors.white },
  red: { height: 8, backgroundColor: Colors.danger5 },
});
