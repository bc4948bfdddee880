import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { searchTextOf } from '#/core/text/searchTextOf';

type Props = { texts: string[]; typedText: string; onChoose: (text: string) => void };

const MAX_SUGGESTIONS = 6;

/** Suggests texts that fit what was typed, until one of them is in the field. */
export function Suggestions({ texts, typedText, onChoose }: Props) {
  const searchText = searchTextOf(typedText.trim());
  const fittingTexts = texts.filter((text) => searchTextOf(text).includes(searchText)).slice(0, MAX_SUGGESTIONS);
  if (!fittingTexts.length || texts.includes(typedText)) return null;
  return (
    <View style={styles.row}>
      {fittingTexts.map((text) => (
        <Press key={text} reach={6} onPress={() => onChoose(text)} style={styles.chip}>
          <Text style={styles.text}>{text}</Text>
        </Press>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  chip: {
    justifyContent: 'center',
    minHeight: 32,
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.primary1,
  },
  text: { ...type.text, color: Colors.primary5 },
});
