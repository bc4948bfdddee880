import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { fill } from '#/components/theme';
import { filmPage } from '#/components/web/filmPage';
import { NoAccessView } from '#/components/web/NoAccessView';
import { useShownPage } from '#/components/web/useShownPage';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { WebView, type WebViewHandle } from '#/platform/webView';
import { getNimbo4Url } from '#/services/cloud/hosts';

/** Shows the film about setting wireless bridges up: with Internet if `isCloud` is 1, otherwise without. */
export default function BridgeGuideVideo({ route }: ScreenProps<'BridgeGuideVideo'>) {
  const isCloud = Number(route.params?.isCloud) === 1;
  useHeader({ title: I18n.t(isCloud ? 'netBridgeMng.connExternalGuide' : 'netBridgeMng.noExternalGuide') });
  useEffect(() => trackEvent(eventRecords.evBridgePlayVideoGuide, { isCloud }), [isCloud]);
  const { width, height } = useWindowDimensions();
  const [hasFailed, setFailed] = useState(false);
  const view = useRef<WebViewHandle>(null);
  useShownPage(() => ({ webViewIns: view.current }));
  const films = `${getNimbo4Url()}/cmsimgs/video/`;
  return (
    <View style={styles.page}>
      <WebView
        ref={view}
        source={{ html: filmPage(`${films}${isCloud ? 'bridgeGuideCloud' : 'bridgeGuideLocal'}.mp4`, width, height) }}
        mediaPlaybackRequiresUserAction={false}
        onShouldStartLoad={(url) => url.startsWith('about:') || url.startsWith(films)}
        onMessage={(text) => text === 'failed' && setFailed(true)}
        onError={() => setFailed(true)}
      />
      {hasFailed ? (
        <View style={fill}>
          <NoAccessView
            refresh={() => {
              setFailed(false);
              view.current?.reload();
            }}
          />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
