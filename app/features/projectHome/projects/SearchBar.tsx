import { useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native';
import { SearchField } from '#/components/screen/SearchField';
import { I18n } from '#/core/text/I18n';

const HEIGHT = 48;
const SHORT_LIST_ROWS = 8;
/** More than `HEIGHT`, by which the rows move if the bar hides at the end of the list. */
const MIN_DISTANCE = 60;

/** Hides the search bar while a long list is scrolled down, and shows it on the way up. */
export const useSearchBar = (rows: number) => {
  const [isHidden, setHidden] = useState(false);
  /**
   * `turn`: where the list last changed its direction. Several scroll events may come before the page is drawn again.
   */
  const latest = useRef({ isHidden: false, turn: 0 }).current;
  const hide = (isWanted: boolean) => {
    latest.isHidden = isWanted;
    setHidden(isWanted);
  };
  return {
    isHidden: isHidden && rows > SHORT_LIST_ROWS,
    show: () => hide(false),
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      // In a browser, the last event of a scroll may come when another screen already covers the list: it has no size then.
      if (!layoutMeasurement.height) return;
      // An iPhone's list bounces beyond its ends.
      const y = Math.max(0, Math.min(contentOffset.y, contentSize.height - layoutMeasurement.height));
      latest.turn = latest.isHidden ? Math.max(latest.turn, y) : Math.min(latest.turn, y);
      if (Math.abs(y - latest.turn) <= MIN_DISTANCE) return;
      latest.turn = y;
      hide(!latest.isHidden);
    },
  };
};

type Props = { value: string; onChangeText: (text: string) => void; isHidden: boolean };

/** Comes and goes at once: the user may press a button below it right after he has scrolled. */
export const SearchBar = ({ isHidden, ...input }: Props) => (
  <View style={[styles.bar, isHidden && styles.hidden]}>
    <SearchField placeholder={I18n.t('projectV2.searchProjects')} {...input} />
  </View>
);

const styles = StyleSheet.create({
  bar: { height: HEIGHT, justifyContent: 'center', overflow: 'hidden', marginHorizontal: -4, paddingHorizontal: 4 },
  hidden: { height: 0 },
});
