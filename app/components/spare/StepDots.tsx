import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { usePageWidth } from '../pageWidth';

type Props = { active: boolean[]; stepText?: string[]; totalHeight?: number };

/**
 * Shows the steps of a task as dots joined by lines, with a label for each. The first dot and those that are true in
 * `active` are coloured.
 */
export function StepDots({ active, stepText = [], totalHeight = 56 }: Props) {
  const width = usePageWidth();
  return (
    <View style={{ height: totalHeight }}>
      <View style={styles.dots}>
        {active.map((isActive, index) => {
          const colour = (isActive || index === 0) && styles.active;
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
            <View key={index} style={styles.dots}>
              {index ? <View style={[styles.line, { minWidth: width / 3.5 }, colour]} /> : null}
              <View style={[styles.dot, colour]} />
            </View>
          );
        })}
      </View>
      <View style={[styles.labels, { height: totalHeight * 0.6 }]}>
        {stepText.map((text, index) => (
          <Text
            key={text}
            style={[styles.label, { minWidth: (width + 30) / 3.5 }, active[index] && styles.activeLabel]}
          >
            {text}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  dots: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  line: { height: 2, backgroundColor: Colors.text3 },
  dot: { width: 5, height: 5, borderRadius: 2.5, backgroundColor: Colors.text3 },
  active: { backgroundColor: Colors.primary5 },
  labels: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 14, lineHeight: 20, color: Colors.text2, textAlign: 'center' },
  activeLabel: { color: Colors.text1 },
});
