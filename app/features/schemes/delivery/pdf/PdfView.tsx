import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { LoadingBox } from '#/components/overlay/LoadingBox';
import { Failure } from '#/components/screen/Failure';
import { fill, space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';
import { WebView, type WebViewHandle } from '#/platform/webView';
import { pdfPage, readPdfMessage } from './pdfPage';

/** Made once, when the first document is shown. */
let page: string | undefined;

/** Returns the page that shows documents. It holds a large library, so it is made only when needed. */
const usePage = () => {
  const [html, setHtml] = useState(page);
  useEffect(() => {
    if (page) return;
    let isClosed = false;
    void import('./pdfLibrary.json').then(({ text }) => {
      page ??= pdfPage(text);
      if (!isClosed) setHtml(page);
    });
    return () => {
      isClosed = true;
    };
  }, []);
  return html;
};

/**
 * Shows a PDF file that is stored on the phone, or says that it can't be shown. To show another file, give this another
 * `key`.
 */
export function PdfView({ path }: { path: string }) {
  const html = usePage();
  const view = useRef<WebViewHandle>(null);
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');

  const open = async () => {
    try {
      view.current?.injectJavaScript(`openPdf(${JSON.stringify(await files.readBase64(path))})`);
    } catch (error) {
      console.warn('the document could not be read', error);
      setState('failed');
    }
  };
  const handleMessage = (text: string) => {
    const message = readPdfMessage(text);
    if (!message) return;
    if (message.reason) console.warn('the document could not be shown', message.reason);
    if (message.state === 'ready') void open();
    else setState(message.state);
  };

  return (
    <View style={styles.frame}>
      {html ? (
        <WebView ref={view} source={{ html }} onMessage={handleMessage} onError={() => setState('failed')} />
      ) : null}
      {state === 'shown' ? null : (
        <View style={[fill, styles.over]}>
          {state === 'loading' ? <LoadingBox /> : <Failure title={I18n.t('deliveryReport.cannotShow')} bare />}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  over: { alignItems: 'center', justifyContent: 'center', padding: space.l },
});
