/*
 * Turns a list of picture names into a slideshow. `page` is the only state: a timer and the
 * pager's swipes both change it, and it drives the pager and the dots alike. Names serve as React
 * keys, so they must differ within the list.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Pager } from '#/components/screen/Pager';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { useIsInFront } from '#/core/inFront';

const PICTURE_MS = 6000;
/** On a tablet, pictures would fill the screen. */
const MAX_WIDTH = 480;

/**
 * Shows a programme's pictures one after the other, again and again. The user can also swipe. A single picture stands
 * still.
 */
export function ProgramPictures({ pictures }: { pictures: string[] }) {
  // A window 390 wide gives 350 and a height of 175. One 1024 wide is held to 480, with a height
  // of 240.
  const width = Math.min(useWindowDimensions().width - 40, MAX_WIDTH);
  const size = { width, height: width / 2 };
  const [page, setPage] = useState(0);
  const inSight = useIsInFront();
  const count = pictures.length;
  // Sets one timeout for each page instead of an interval, so a swipe gives the new picture its
  // full time. The cleanup cancels the pending timeout, and none is set while the screen is out of
  // sight.
  useEffect(() => {
    if (!inSight || count < 2) return;
    // The remainder leads back to the start: with 3 pictures, page 2 is followed by (2 + 1) % 3 =
    // 0.
    const timer = setTimeout(() => setPage((page + 1) % count), PICTURE_MS);
    return () => clearTimeout(timer);
  }, [page, inSight, count]);
  // Must stay below the hooks, which React needs in the same order at each render.
  if (count < 2) return <Picture source={getImage(pictures[0] ?? '')} style={styles.single} />;
  return (
    <View style={styles.strip}>
      <Pager width={width} page={page} onPage={setPage} style={[size, styles.pager]}>
        {pictures.map((name) => (
          <Picture key={name} source={getImage(name)} style={styles.picture} />
        ))}
      </Pager>
      <View style={styles.dots}>
        {pictures.map((name, index) => (
          <View key={name} style={[styles.dot, index === page && styles.now]} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  single: { width: 140, alignSelf: 'center' },
  // Wider than the text beside it, up to the card's edge.
  strip: { marginHorizontal: -space.m, alignItems: 'center' },
  pager: { flexGrow: 0 },
  picture: { width: '100%', height: '100%', aspectRatio: undefined },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: space.xs },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: Colors.text4 },
  now: { backgroundColor: Colors.primary5 },
});
