import { StyleSheet, Text, View } from 'react-native';
import { lettersOf, space, type } from '#/components/theme';

export type InfoField = { label: string; value: unknown };

const HALF_LINE_LETTERS = 20;

/** Labelled values, two on a line. A long one has its own line. */
export const InfoFields = ({ fields }: { fields: InfoField[] }) => (
  <View style={styles.fields}>
    {fields.map(({ label, value }) => {
      const text = `${value ?? ''}`;
      return (
        <View key={label} style={lettersOf(text) > HALF_LINE_LETTERS ? styles.whole : styles.half}>
          <Text style={type.note}>{label}</Text>
          <Text selectable style={type.text}>
            {text || '–'}
          </Text>
        </View>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.m },
  half: { width: '50%', paddingRight: space.s },
  whole: { width: '100%' },
});
