/*
 * Keeps the typed text in its own state and reports it to the owner, who does the searching and
 * shows the results.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { SearchField } from '../screen/SearchField';
import { space, type } from '../theme';

type Props = { placeholder?: string; search?: (text: string) => void; cancelSearch?: () => void };

/** A search bar that searches while the user types, with a cancel button. */
export function SearchView({ placeholder, search, cancelSearch }: Props) {
  const [text, setText] = useState('');
  // `search` gets each new text at once, an empty one included, so the owner must cope with quick
  // successive calls and decide what an empty text means. Cancelling calls only `cancelSearch`:
  // the text stays until the bar is unmounted.
  const change = (newText: string) => {
    setText(newText);
    search?.(newText);
  };
  return (
    <View style={styles.bar}>
      <SearchField autoFocus value={text} placeholder={placeholder} onChangeText={change} style={styles.field} />
      <Press reach={12} onPress={cancelSearch}>
        <Text style={styles.cancel}>{I18n.t('common.cancel')}</Text>
      </Press>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.l,
    paddingVertical: space.s,
    backgroundColor: Colors.bg3,
  },
  field: { flex: 1 },
  cancel: { ...type.text, color: Colors.primary5 },
});
