import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { FloatWindow } from '#/components/kit/FloatWindow';
import { Press } from '#/components/kit/Press';
import { fill, radius, shadow, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { WebView } from '#/platform/webView';

/** Plays a film in a window above the screens, so that the user can follow it step by step. */
export default function HelpVideo({ url, close }: { url: string; close: () => void }) {
  const [loading, setLoading] = useState(true);
  return (
    <FloatWindow>
      <View style={styles.window}>
        <WebView
          source={{ uri: url }}
          style={fill}
          mediaPlaybackRequiresUserAction={false}
          onLoadEnd={() => setLoading(false)}
        />
        {loading ? (
          <View style={styles.loading}>
            <ActivityIndicator text={I18n.t('Common.loading')} />
          </View>
        ) : null}
        <Press aria-label={I18n.t('account.closeVideo')} style={styles.close} reach={8} onPress={close}>
          <Iconfont name="close" size={18} color={Colors.white} />
        </Press>
      </View>
    </FloatWindow>
  );
}

const styles = StyleSheet.create({
  window: {
    ...shadow.raised,
    position: 'absolute',
    right: space.l,
    bottom: 96,
    width: 256,
    height: 144,
    borderRadius: radius.card,
    overflow: 'hidden',
    backgroundColor: Colors.bg3,
  },
  loading: { ...fill, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.bg3 },
  close: {
    position: 'absolute',
    top: space.s,
    right: space.s,
    width: 28,
    height: 28,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${Colors.text0}99`,
  },
});
