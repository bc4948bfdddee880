import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { searchTextOf } from '#/core/text/searchTextOf';

type Props = {
  /** Undefined until they are read: an empty field then keeps room for them. */
  texts?: string[];
  typedText: string;
  onChoose: (text: string) => void;
};

const MAX_SUGGESTIONS = 6;

/** Suggests texts that fit what was typed, in one row, until one of them is in the field. */
export function Suggestions({ texts, typedText, onChoose }: Props) {
  // The texts are still being read. Below an empty field, this keeps room for them.
  if (!texts) return typedText ? null : <View style={styles.room} />;
  const searchText = searchTextOf(typedText.trim());
  const fittingTexts = texts.filter((text) => searchTextOf(text).includes(searchText)).slice(0, MAX_SUGGESTIONS);
  if (!fittingTexts.length || texts.includes(typedText)) return null;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.room}
      contentContainerStyle={styles.row}
    >
      {fittingTexts.map((text) => (
        <Press key={text} reach={6} onPress={() => onChoose(text)} style={styles.chip}>
          <Text style={styles.text}>{text}</Text>
        </Press>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  room: { height: size.touch, flexGrow: 0 },
  row: { alignItems: 'center', gap: space.s },
  chip: {
    justifyContent: 'center',
    minHeight: 32,
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.primary1,
  },
  text: { ...type.text, color: Colors.primary5 },
});
