/*
 * Draws sliders in several forms, from a stepped one to a pair of upright ones. Apart from the
 * disabled one, they are controlled: the value lives in the screen's state and `onChange` is the
 * setter itself, so a new value returns to the slider with the next render. The sections use a
 * `Sample` declared here, with its own colours, while only the screen frame comes from `./Sample`.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Slider } from '../kit/Slider';
import { FieldContext } from '../screen/fieldContext';
import { radius, shadow, type } from '../theme';
import { DemoScreen } from './Sample';
import { words } from './words';

/** The samples' own colours, apart from the application's. */
const demoTheme = { brand: '#ffd800', body: '#F8F8F8', heading: '#F5F5F5', side: 16, between: 10 };

/**
 * The title is used twice: as the visible heading and, through the context, as the label for
 * controls in the body. `style` follows the body's own style and can override it: `styles.tips`
 * raises the top padding from 10 to 36 and leaves the bottom at 10.
 */
const Sample = ({ title, style, children }: { title: string; style?: ViewStyle; children: ReactNode }) => (
  <View style={styles.sample}>
    <Text role="heading" style={styles.heading}>
      {title}
    </Text>
    <View style={[styles.body, style]}>
      <FieldContext.Provider value={{ label: title }}>{children}</FieldContext.Provider>
    </View>
  </View>
);

/** Shows sliders for one value and for a range. */
export default function SliderDemo() {
  const [step, setStep] = useState(2);
  const [plainValue, setPlainValue] = useState(500);
  const [colouredValue, setColouredValue] = useState(800);
  // Both ends of the stretch sit in one tuple, so a single setter call updates them together.
  const [limits, setLimits] = useState<[number, number]>([100, 800]);
  const [leftValue, setLeftValue] = useState(500);
  // Runs on a scale to 100, while its neighbour runs to 1500: 50 is the middle here, 500 a third
  // of the way there.
  const [rightValue, setRightValue] = useState(50);
  return (
    <DemoScreen title={words('Sliders', '滑块')}>
      <Sample title={words('In steps', '分步')}>
        <Slider min={1} max={6} step={1} marks={[1, 2, 3, 4, 5, 6]} value={step} onChange={setStep} />
      </Sample>
      <Sample title={words('Plain', '基础')}>
        <Slider min={0} max={1500} value={plainValue} onChange={setPlainValue} />
        <Text style={type.note}>{plainValue}</Text>
      </Sample>
      <Sample title={words('Own thumb and colours', '自定义滑块与颜色')}>
        <Slider
          min={0}
          max={1500}
          value={colouredValue}
          onChange={setColouredValue}
          thumbSize={28}
          renderThumb={() => <View style={styles.thumb} />}
          minTrackColor={Colors.text2}
          maxTrackColor={Colors.text4}
        />
      </Sample>
      <Sample title={words('Disabled', '禁用')}>
        <Slider min={0} max={1500} value={500} disabled />
      </Sample>
      <Sample title={words('A stretch', '区间')} style={styles.tips}>
        <Slider range min={0} max={1500} step={10} value={limits} onChange={setLimits} trackWeight={20} showTip />
      </Sample>
      <Sample title={words('Upright', '竖向')} style={styles.upright}>
        <Slider vertical min={0} max={1500} value={leftValue} onChange={setLeftValue} />
        <Text style={type.note}>{leftValue}</Text>
        <Slider vertical min={0} max={100} value={rightValue} onChange={setRightValue} />
        <Text style={type.note}>{rightValue}</Text>
      </Sample>
    </DemoScreen>
  );
}

/**
 * The thumb's width and height have to agree with the `thumbSize` of 28 given to the slider. The
 * radius of 14, half of that, makes it a circle.
 */
const styles = StyleSheet.create({
  thumb: { width: 28, height: 28, borderRadius: 14, backgroundColor: demoTheme.brand },
  sample: { borderRadius: radius.card, overflow: 'hidden', backgroundColor: demoTheme.body, ...shadow.card },
  heading: {
    ...type.header,
    paddingHorizontal: demoTheme.side,
    paddingVertical: demoTheme.between,
    backgroundColor: demoTheme.heading,
  },
  body: { paddingHorizontal: demoTheme.side, paddingVertical: demoTheme.between },
  tips: { paddingTop: 36 },
  upright: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly' },
});
