/*
 * Plays the film in a web view and lays a failure view with a retry over it when loading fails or
 * the page sends the message "failed". The source depends on the edition: HTML built here around a
 * film file, or the address of a cloud page. Navigation is limited to `about:` addresses, those
 * below the films address and those of the cloud. The view's handle and its ability to go back are
 * kept in refs, which `useShownPage` reads through a function.
 */
import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { fill } from '#/components/theme';
import { backFromPage } from '#/components/web/backFromPage';
import { filmPage } from '#/components/web/filmPage';
import { NoAccessView } from '#/components/web/NoAccessView';
import { useShownPage } from '#/components/web/useShownPage';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { WebView, type WebViewHandle } from '#/platform/webView';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { filmAddress } from '#/services/cloud/publishedContent';
import { getWebPages } from '#/services/cloud/webPages';

/** Where the cloud's published material has the film. */
const GUIDE_FILM = { mId: 273013, type: 'usehelp' };

/** Plays the film about the application: on a page of the cloud, or the film alone in the international edition. */
export default function GuideVideo() {
  useHeader({ title: I18n.t('knowledge.guideVideoTitle'), onBack: backFromPage });
  const { width, height } = useWindowDimensions();
  const [hasFailed, setHasFailed] = useState(false);
  const view = useRef<WebViewHandle>(null);
  // As a ref it can change with every navigation without rendering the page again.
  const canBack = useRef(false);
  const noteShownPage = useShownPage(() => ({ webViewIns: view.current, canBack: canBack.current }));
  const { films } = getWebPages();
  const page = filmAddress(GUIDE_FILM);
  // The web view stays mounted beneath the failure view, so its handle is still there to reload.
  const refresh = () => {
    setHasFailed(false);
    view.current?.reload();
  };
  return (
    <View style={styles.page}>
      <WebView
        ref={view}
        source={
          Constant.isIntlVersion() ? { html: filmPage(`${films}/appvideo/guidance.mp4`, width, height) } : { uri: page }
        }
        mediaPlaybackRequiresUserAction={false}
        onShouldStartLoad={(url) => url.startsWith('about:') || url.startsWith(`${films}/`) || isCloudAddress(url)}
        onNavigationStateChange={({ canGoBack }) => {
          // This must be set before the call below, so that a read during that call sees the new
          // value.
          canBack.current = canGoBack;
          noteShownPage();
        }}
        onMessage={(text) => text === 'failed' && setHasFailed(true)}
        onError={() => setHasFailed(true)}
      />
      {hasFailed ? (
        <View style={fill}>
          <NoAccessView refresh={refresh} />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
