/*
 * Explains an empty search result with a text, a button and a small slideshow. The slideshow has a
 * single `page` state that the timer, the user's swipes and the dots share, so they can't get out
 * of step. The search itself is left to the caller through `onSearch`.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { whenVisible } from '#/components/kit/whenVisible';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Pager } from '#/components/screen/Pager';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { useIsInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';

/**
 * Keys, not file names: each is translated first and the result is looked up as a picture, so a
 * language can have pictures of its own.
 */
const pictures = [1, 2, 3].map((index) => `imgPath.NetInfoDetail_FindCamera_tipImg${index}`);
const PICTURE_HEIGHT = 140;
const PICTURE_DURATION_MS = 4000;

/** Shows three pictures in turn, which the user can also swipe. They stand still while another screen is in front. */
function TipPictures() {
  const [width, setWidth] = useState(0);
  const [page, setPage] = useState(0);
  const isInFront = useIsInFront();
  // Each page gets a timer of its own instead of one repeating interval. A swipe changes `page`,
  // which clears the running timer and starts a new one, so that the picture the user swiped to
  // also stays for the full 4 seconds.
  useEffect(() => {
    // The cleanup of the previous run has already stopped the timer by now. On return to the
    // front, the current picture gets its full time again.
    if (!isInFront) return;
    // The remainder leads from the last picture to the first: from page 2 of 3, (2 + 1) % 3 is 0.
    const timer = setTimeout(() => setPage((page + 1) % pictures.length), PICTURE_DURATION_MS);
    return () => clearTimeout(timer);
  }, [page, isInFront]);
  // The pager needs a width in numbers, which is known only after the first layout. Until then
  // `width` is 0 and only the dots are drawn.
  return (
    <View onLayout={whenVisible((layout) => setWidth(layout.width))} style={styles.pictures}>
      {width ? (
        <Pager width={width} page={page} onPage={setPage} style={{ width, height: PICTURE_HEIGHT, flexGrow: 0 }}>
          {pictures.map((key) => (
            <Picture key={key} source={getImage(I18n.t(key))} style={styles.picture} />
          ))}
        </Pager>
      ) : null}
      <View style={styles.dots}>
        {pictures.map((key, index) => (
          <View key={key} style={[styles.dot, index === page && styles.now]} />
        ))}
      </View>
    </View>
  );
}

/**
 * Says what a network needs so that its cameras are found, and offers to search again. Shown after a search that found
 * none.
 */
export function RecognitionGuide({ onSearch }: { onSearch: () => void }) {
  const t = I18n.t;
  return (
    <>
      <Empty
        icon="cameraNew"
        title={t('ipc.disableFindIpc')}
        text={t('ipc.noIpcTip')}
        action={t('Faq.searchAgain')}
        onAction={onSearch}
      />
      <Card title={t('ipc.pleaseEnsure')}>
        <Text style={[type.label, { color: tones.warning.text }]}>{t('ipc.findIpcTip1')}</Text>
        <Text style={type.text}>{t('ipc.findIpcTip2')}</Text>
        <Text style={type.note}>{t('ipc.afterFindIpc')}</Text>
        <TipPictures />
      </Card>
    </>
  );
}

/**
 * `now` holds nothing but a colour and must come after `dot` in the style array to override the
 * grey one.
 */
const styles = StyleSheet.create({
  pictures: { gap: space.s },
  picture: { width: '100%', height: PICTURE_HEIGHT },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: space.xs },
  dot: { width: 8, height: 3, borderRadius: 2, backgroundColor: Colors.text4 },
  now: { backgroundColor: Colors.primary5 },
});
