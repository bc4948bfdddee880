import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { Poster, type PosterContent } from './Poster';
import { useSavePoster } from './useSavePoster';

const SHEET_ANIMATION_MS = 500;

/** `isDown`: saves the poster as soon as it is drawn, and then closes the sheet. */
type Props = PosterContent & { isDown?: boolean; closeCallback: () => void };

/**
 * Shows a poster in its full size on a sheet. With `isDown`, also saves it to the phone's album as soon as it is
 * drawn, and then closes. If that fails, the sheet stays, and the user can try again with its button.
 */
export function PreviewQrCode({ isDown, closeCallback, ...content }: Props) {
  const title = I18n.t(isDown ? 'scanConnectWifi.savingPoster' : 'scanConnectWifi.qRcondeEffect');
  const poster = useRef<View>(null);
  const [isReady, setReady] = useState(false);
  const saving = useSavePoster(poster, closeCallback);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it is drawn
  useEffect(() => {
    if (!isDown || !isReady) return;
    const timer = setTimeout(saving.run, SHEET_ANIMATION_MS);
    return () => clearTimeout(timer);
  }, [isReady]);
  return (
    <ModalSheet
      isOpen
      position="bottom"
      backdropOpacity={0.5}
      backdropPressToClose={false}
      swipeToClose={false}
      onDismiss={closeCallback}
      label={title}
    >
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <ScrollView contentContainerStyle={styles.poster}>
            <Poster {...content} ref={poster} onReady={setReady} />
          </ScrollView>
          {isDown ? (
            <View style={styles.foot}>
              <Button type="primary" disabled={!isReady} loading={saving.isBusy} onPress={() => saving.run()}>
                {I18n.t('scanConnectWifi.savePicture')}
              </Button>
            </View>
          ) : null}
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  poster: { alignItems: 'center', paddingBottom: space.xl },
  foot: { paddingHorizontal: space.l, paddingBottom: space.l },
});
