import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { radius, space, type } from '#/components/theme';
import { usePageLoad } from '#/components/web/usePageLoad';
import { Colors } from '#/core/constants/Colors';
import { settings } from '#/core/settings';
import { WebView } from '#/platform/webView';

/** Shows a place on the map of `settings.mapPage`, or in words if there is none or it doesn't load. */
export function PlaceMap({ place }: { place: string }) {
  const { hasFailed, noteFailure, noteEnd } = usePageLoad();
  if (!settings.mapPage || hasFailed) {
    return (
      <View style={[styles.area, styles.words]}>
        <Iconfont name="onsite" size={20} color={Colors.text3} />
        <Text style={[type.text, styles.place]}>{place}</Text>
      </View>
    );
  }
  const uri = settings.mapPage.replace('{place}', () => encodeURIComponent(place));
  return (
    <View accessible role="img" aria-label={place} style={[styles.area, styles.map]}>
      <WebView source={{ uri }} onError={noteFailure} onLoadEnd={noteEnd} />
    </View>
  );
}

const styles = StyleSheet.create({
  area: { borderRadius: radius.input, backgroundColor: Colors.bg1, overflow: 'hidden' },
  words: { flexDirection: 'row', alignItems: 'center', gap: space.s, padding: space.m },
  place: { flex: 1 },
  map: { height: 200 },
});
