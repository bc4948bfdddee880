/*
 * Draws one statement with its scores as a radio group, and below them what the lowest and highest
 * mean. It keeps no state: the parent passes `score` in and hears of a press through
 * `onScoreSelected`, so a press shows only once the parent passes the new score back.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

/**
 * In rising order, so that 1 stands above `lowestTip` and 5 above `maxTip`. 0 is left out because
 * it means no choice.
 */
const scores = [1, 2, 3, 4, 5];

type Props = {
  /**
   * Shown as the heading, and also the radio group's label for screen readers.
   */
  titleDesc: string;
  /** What the lowest score means. */
  lowestTip: string;
  /** What the highest score means. */
  maxTip: string;
  /** 0 if none is chosen. */
  score: number;
  /**
   * Gets the number pressed, even if it is already chosen. No press leads back to 0.
   */
  onScoreSelected: (score: number) => void;
};

/** Shows a statement of a survey with the scores 1 to 5. The user chooses how far he agrees. */
export const UsabilityScore = ({ titleDesc, lowestTip, maxTip, score, onScoreSelected }: Props) => (
  <View style={styles.card}>
    <Text role="heading" style={styles.title}>
      {titleDesc}
    </Text>
    <View role="radiogroup" aria-label={titleDesc} style={styles.scores}>
      {scores.map((value) => (
        <Press
          key={value}
          role="radio"
          aria-checked={value === score}
          aria-label={`${value}`}
          reach={6}
          onPress={() => onScoreSelected(value)}
          style={[styles.score, value === score && styles.chosen]}
        >
          <Text style={[type.row, value === score && styles.light]}>{value}</Text>
        </Press>
      ))}
    </View>
    <View style={styles.tips}>
      <Text style={[type.note, styles.tip]}>{lowestTip}</Text>
      <Text style={[type.note, styles.tip, styles.last]}>{maxTip}</Text>
    </View>
  </View>
);

/**
 * The buttons take 5 × 38 = 190 of the width, and `space-between` shares out the rest. Both tips
 * have `flex: 1`, so a long one wraps within its own half.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 12, marginTop: 10, borderRadius: 14, backgroundColor: Colors.bg3 },
  title: { ...type.name, minHeight: 38, paddingHorizontal: 12, paddingTop: 12 },
  scores: { flexDirection: 'row', justifyContent: 'space-between', marginHorizontal: 12, marginTop: space.m },
  score: {
    width: 38,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 3,
    backgroundColor: Colors.bg1,
  },
  chosen: { backgroundColor: Colors.primary5 },
  light: { color: Colors.white, fontWeight: '600' },
  tips: { flexDirection: 'row', gap: space.m, marginHorizontal: 12, marginTop: space.s, marginBottom: 15 },
  tip: { flex: 1 },
  last: { textAlign: 'right' },
});
