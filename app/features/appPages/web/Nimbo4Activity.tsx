import { useHeader } from '#/components/header/useHeader';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import type { PageEvent } from '#/components/web/PlainWebView';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWebBack } from './useWebBack';

/** Returns the title that a page's message sets, or undefined for other messages. */
const titleIn = ({ nativeEvent }: PageEvent): string | undefined => {
  try {
    const { command, payload } = JSON.parse(nativeEvent.data);
    if (command === 'setTitle' && payload) return typeof payload.title === 'string' ? payload.title : '';
  } catch {
    // Other pages may send any text.
  }
};

/** A web page whose title comes from its opener or from the page itself. */
export default function Nimbo4Activity({ route }: ScreenProps<'Nimbo4Activity'>) {
  const { url, title = I18n.t('common.scanQrCode') } = route.params;
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title, onBack });
  const listen = (event: PageEvent) => {
    const newTitle = titleIn(event);
    if (newTitle !== undefined) setParams(route, { title: newTitle });
  };
  return <OvraWebView ref={view} source={{ uri: url }} onMessage={listen} mediaPlaybackRequiresUserAction={false} />;
}
