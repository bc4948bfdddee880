import { Image, Pressable, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { type OverlayHandle, overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const SHOWN_MS = 5000;
let openThumbnail: OverlayHandle | undefined;

const close = () => {
  openThumbnail?.close();
  openThumbnail = undefined;
};

function Thumbnail({ uri }: { uri: string }) {
  const { width, height } = useWindowDimensions();
  const open = () => {
    close();
    navigate('Suggestion', { useCache: true });
  };
  return (
    <Pressable accessibilityRole="button" onPress={open} style={styles.frame}>
      <Image source={{ uri }} style={{ width: width / 10, height: height / 10, backgroundColor: Colors.white }} />
      <Text style={styles.caption}>{I18n.t('suggestion.fromScreenshot')}</Text>
    </Pressable>
  );
}

/** Offers for some seconds to send feedback with a new screenshot. Replaces the offer for an earlier one. */
export const showScreenshot = (uri?: string) => {
  close();
  if (!uri) return;
  const thumbnail = overlays.show({ kind: 'element', render: () => <Thumbnail uri={uri} />, onBack: () => false });
  openThumbnail = thumbnail;
  setTimeout(() => thumbnail === openThumbnail && close(), SHOWN_MS);
};

const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    right: 10,
    bottom: 150,
    padding: 6,
    gap: 4,
    borderRadius: 8,
    alignItems: 'center',
    backgroundColor: Colors.text1,
  },
  caption: { color: Colors.white, fontWeight: '400', fontSize: 12 },
});
