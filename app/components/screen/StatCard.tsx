import { StyleSheet, Text, View } from 'react-native';
import { numberText } from '#/core/text/I18n';
import { type Tone, tones, type } from '../theme';
import { Card } from './Card';
import { FigureText } from './FigureText';
import { Pieces } from './Pieces';

type Props = {
  label: string;
  value: string | number;
  note?: string;
  /** Keeps room for a second line of the note: a longer one may come by itself. */
  hasLongNote?: boolean;
  tone?: Tone;
  onPress?: () => void;
};

/** A card with one large figure; two stand side by side. */
export const StatCard = ({ label, value, note, hasLongNote, tone, onPress }: Props) => (
  <Card onPress={onPress} style={styles.card}>
    <View style={styles.lines}>
      <Text style={type.note}>{label}</Text>
      <FigureText
        text={typeof value === 'number' ? numberText(value) : value}
        style={tone && { color: tones[tone].text }}
      />
      <View style={hasLongNote && styles.longNote}>{note ? <Pieces pieces={note.split(' · ')} /> : null}</View>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  card: { flex: 1 },
  lines: { gap: 2 },
  longNote: { minHeight: 2 * type.note.lineHeight },
});
