/*
 * Lets the user pick from a list that is read page by page, in a sheet at the bottom of the
 * screen. `SearchSheet` supplies the frame and passes the rest to `SearchList`, which owns the
 * search text. Typed text reaches the query after a pause, or at once when it is submitted; the
 * query then feeds the list, which asks for more pages as its end is reached.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Empty } from '#/components/screen/Empty';
import { LongList } from '#/components/screen/LongList';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { Reading } from '#/components/screen/Reading';
import { SearchField } from '#/components/screen/SearchField';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import type { SearchableList } from './distributors';

/**
 * Counts from the last change of the text, not from the first.
 */
const SEARCH_DELAY_MS = 1000;

/**
 * `T` ties the rows that `list` reads to those that `renderRow` draws.
 */
type ListProps<T> = { list: SearchableList<T>; renderRow: (row: T) => ReactNode };

type Props<T> = ListProps<T> & { isOpen: boolean; title: string; onClosed: () => void };

/** Chooses one row of a long list in the cloud. The user can search it. */
export const SearchSheet = <T,>({ isOpen, title, onClosed, ...listProps }: Props<T>) => {
  // Follows the window, so the list is resized when the device is turned: a window 800 high leaves
  // it 600.
  const { height } = useWindowDimensions();
  return (
    <ModalSheet isOpen={isOpen} position="bottom" swipeToClose={false} label={title} onClosed={onClosed}>
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <View style={{ height: height - 200 }}>
            <SearchList {...listProps} />
          </View>
        </>
      )}
    </ModalSheet>
  );
};

/** A search field and, below it, the rows that the cloud finds. `list` returns the query for a search text. */
function SearchList<T>({ list, renderRow }: ListProps<T>) {
  const [text, setText] = useState('');
  // Trails behind `text`: the field must show each letter at once, but the cloud is asked only for
  // this one.
  const [searchText, setSearchText] = useState('');
  useEffect(() => {
    // An emptied search shows the whole list at once.
    const pause = setTimeout(() => setSearchText(text), text ? SEARCH_DELAY_MS : 0);
    // Each change cancels the timer before it: typing "abc" quickly leads to one search, for
    // "abc". After a submit the timer still fires, but sets the same text again, which changes
    // nothing.
    return () => clearTimeout(pause);
  }, [text]);
  // The lists in `distributors` put the search text into the key, so the pages of one search
  // aren't mixed with those of another.
  const [key, options] = list(searchText);
  const pages = usePages(key, options);
  return (
    <>
      <View style={styles.search}>
        <SearchField value={text} onChangeText={setText} onSubmitEditing={() => setSearchText(text)} centred />
      </View>
      <Reading
        query={pages}
        isEmpty={(rows) => !rows.length}
        empty={<Empty bare icon="fangdajing" title={I18n.t('staffCompany.nothingFound')} />}
      >
        {(rows) => (
          <LongList
            data={rows}
            keyExtractor={(row) => `${options.idOf(row)}`}
            keyboardShouldPersistTaps="handled"
            onEndReached={pages.readOn}
            ListFooterComponent={<PagesEnd pages={pages} />}
            renderItem={({ item }) => <>{renderRow(item)}</>}
          />
        )}
      </Reading>
    </>
  );
}

const styles = StyleSheet.create({ search: { paddingHorizontal: space.l, paddingBottom: space.m } });
