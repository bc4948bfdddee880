import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { Colors } from '#/core/constants/Colors';
import { WebView } from '#/platform/webView';
import { isWebAddress } from '#/services/cloud/cloudAddress';

type Props = {
  url: string;
  /** Stands there when the page could not be loaded. */
  failure: string;
  /** Films start without a tap. */
  films?: boolean;
};

/** A page that is only read. */
export function ArticlePage({ url, failure, films }: Props) {
  const [face, setFace] = useState<'loading' | 'shown' | 'failed'>(isWebAddress(url) ? 'loading' : 'failed');
  if (face === 'failed') {
    return (
      <Screen>
        <Empty bare picture={<Picture source={getImage('noResult')} style={styles.picture} />} title={failure} />
      </Screen>
    );
  }
  return (
    <View style={styles.page}>
      <WebView
        source={{ uri: url }}
        mediaPlaybackRequiresUserAction={!films}
        onLoadEnd={() => setFace((now) => (now === 'failed' ? now : 'shown'))}
        onError={() => setFace('failed')}
      />
      {face === 'loading' ? <ActivityIndicator size="large" color={Colors.primary5} style={styles.busy} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  picture: { width: 160 },
  busy: { position: 'absolute', top: 40, alignSelf: 'center' },
});
