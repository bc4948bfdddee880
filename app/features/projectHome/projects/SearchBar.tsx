import { useEffect, useState } from 'react';
import { Animated, Keyboard, type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet } from 'react-native';
import { SearchField } from '#/components/screen/SearchField';
import { I18n } from '#/core/text/I18n';

const HEIGHT = 48;
/** A list that is hardly longer than the screen keeps its search bar. */
const FEW = 8;
const FAR = 60;

type Scroll = NativeSyntheticEvent<NativeScrollEvent>;

/** Hides the search bar when a long list is drawn up, and shows it again on the way back. */
export const useSearchBar = (rows: number) => {
  const [isHidden, setHidden] = useState(false);
  const [start, setStart] = useState(0);
  return {
    isHidden: isHidden && rows > FEW,
    show: () => setHidden(false),
    onScrollBeginDrag: ({ nativeEvent }: Scroll) => {
      Keyboard.dismiss();
      setStart(nativeEvent.contentOffset.y);
    },
    onScrollEndDrag: ({ nativeEvent }: Scroll) => {
      const way = nativeEvent.contentOffset.y - start;
      if (Math.abs(way) > FAR) setHidden(way > 0);
    },
  };
};

type Props = { value: string; onChangeText: (text: string) => void; isHidden: boolean };

export function SearchBar({ isHidden, ...input }: Props) {
  const [height] = useState(() => new Animated.Value(HEIGHT));
  useEffect(() => {
    const motion = Animated.timing(height, { toValue: isHidden ? 0 : HEIGHT, duration: 180, useNativeDriver: false });
    motion.start();
    return () => motion.stop();
  }, [height, isHidden]);
  return (
    <Animated.View style={[styles.bar, { height }]}>
      <SearchField placeholder={I18n.t('projectV2.searchProjects')} {...input} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  bar: { justifyContent: 'center', overflow: 'hidden', marginHorizontal: -4, paddingHorizontal: 4 },
});
