/*
 * Draws a progress bar from two rows built from the same list of texts: dots joined by lines, and
 * the labels below them. Both rows are centred separately, so they line up only through the sizes
 * that the styles share.
 */
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { stepProgress } from '../header/stepProgress';
import { space } from '../theme';

/**
 * `step` counts from 0: with 1, the first two dots are filled and the second label is highlighted.
 * The texts serve as keys, so they have to differ.
 */
type Props = { configStepText?: string[]; step?: number };

/** Shows the steps of creating a network as dots with labels, those already reached filled. */
export const BasicNavigate = ({ configStepText = [], step = 0 }: Props) => (
  <View {...stepProgress(configStepText, step)} style={styles.bar}>
    <View style={styles.dots}>
      {configStepText.map((text, index) => (
        <Fragment key={text}>
          {index ? <View style={styles.line} /> : null}
          <View style={[styles.dot, index <= step && styles.filled]} />
        </Fragment>
      ))}
    </View>
    <View style={styles.labels}>
      {configStepText.map((text, index) => (
        <Text key={text} numberOfLines={2} style={[styles.label, index === step && styles.now]}>
          {text}
        </Text>
      ))}
    </View>
  </View>
);

const DOT = 11;
/**
 * Three steps give dots 193 wide (3 × 11 + 2 × 80) and labels 273 wide (3 × 91). Centred, the
 * first dot and the first label both have their middle 91 left of the centre.
 */
const LINE = 80;

const styles = StyleSheet.create({
  bar: { alignItems: 'center', gap: space.s, paddingVertical: space.m, backgroundColor: Colors.bg3 },
  dots: { flexDirection: 'row', alignItems: 'center' },
  line: { width: LINE, height: 1, backgroundColor: Colors.primary5 },
  dot: {
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    borderWidth: 1,
    borderColor: Colors.primary5,
    backgroundColor: Colors.white,
  },
  filled: { backgroundColor: Colors.primary5 },
  labels: { flexDirection: 'row' },
  // As wide as the distance between two dots, so that each label stands below its dot.
  label: {
    width: LINE + DOT,
    paddingHorizontal: 2,
    fontSize: 12,
    lineHeight: 16,
    color: Colors.text2,
    textAlign: 'center',
  },
  now: { color: Colors.primary5, fontWeight: '600' },
});
