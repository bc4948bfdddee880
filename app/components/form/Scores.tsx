import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Press } from '../kit/Press';
import { size, space, type } from '../theme';

type Props = {
  /** What the score is for, for a screen reader. */
  label: string;
  chosenScore?: number;
  onChoose: (score: number) => void;
  /** What the lowest and the highest score mean, and perhaps those between. */
  tips: string[];
};

/**
 * The scores from 1 to 10 as circles, of which the user presses one. The `tips` below say what the lowest and the
 * highest mean.
 */
export const Scores = ({ label, chosenScore, onChoose, tips }: Props) => (
  <View style={styles.scores}>
    <View role="radiogroup" aria-label={label} style={styles.row}>
      {Array.from({ length: 10 }, (_, index) => index + 1).map((score) => (
        <Press
          key={score}
          role="radio"
          aria-checked={score === chosenScore}
          aria-label={`${score}`}
          onPress={() => onChoose(score)}
          style={styles.place}
        >
          <View style={[styles.score, score === chosenScore && styles.chosen]}>
            <Text style={[styles.number, score === chosenScore && styles.light]}>{score}</Text>
          </View>
        </Press>
      ))}
    </View>
    <View style={styles.tips}>
      {tips.map((tip) => (
        <Text key={tip} style={type.note}>
          {tip}
        </Text>
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  scores: { gap: space.s },
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  // Five to a line: each is wide enough for a finger.
  place: { width: '20%', height: size.touch, alignItems: 'center', justifyContent: 'center' },
  score: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.bg1,
  },
  chosen: { backgroundColor: Colors.warning5 },
  number: type.text,
  light: { color: Colors.bg3, fontWeight: '600' },
  tips: { flexDirection: 'row', justifyContent: 'space-between' },
});
