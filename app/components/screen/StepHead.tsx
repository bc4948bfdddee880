import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { stepProgress } from '../header/stepProgress';
import { Press } from '../kit/Press';
import { useLeastWidths } from '../textWidth';
import { space, type } from '../theme';

type Props = {
  steps: string[];
  step: number;
  /** Opens a step if its name is pressed, for steps that the user may choose freely. */
  openers?: (() => void)[];
};

/**
 * Shows below the header which steps a task has, and at which the user is. A press on a step with a function in
 * `openers` opens it.
 */
export function StepHead({ steps, step, openers }: Props) {
  const names = steps.map((text, index) => ({ text, letters: index === step ? CURRENT_LETTERS : type.note }));
  const minWidths = useLeastWidths(names, { around: 2 * space.l + (steps.length - 1) * GAP, inside: 1 });
  return (
    <View {...(openers ? { role: 'tablist' } : stepProgress(steps, step))} style={styles.row}>
      {steps.map((name, index) => {
        const style = [styles.step, { minWidth: minWidths?.[index] }];
        const content = (
          <>
            <View style={[styles.bar, index <= step && styles.done]} />
            <Text numberOfLines={2} style={[type.note, index === step && styles.now]}>
              {name}
            </Text>
          </>
        );
        const open = openers?.[index];
        return open ? (
          <Press key={name} role="tab" aria-selected={index === step} onPress={open} reach={space.s} style={style}>
            {content}
          </Press>
        ) : (
          <View key={name} style={style}>
            {content}
          </View>
        );
      })}
    </View>
  );
}

const GAP = 6;
const CURRENT_LETTERS = { fontSize: type.note.fontSize, fontWeight: '600' } as const;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: GAP, paddingBottom: space.m },
  step: { flex: 1, gap: space.s },
  bar: { height: 4, borderRadius: 2, backgroundColor: Colors.line2 },
  done: { backgroundColor: Colors.primary5 },
  now: { color: Colors.primary5, fontWeight: CURRENT_LETTERS.fontWeight },
});
