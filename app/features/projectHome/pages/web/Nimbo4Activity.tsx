import { useNavigation, useRoute } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import type { PageEvent } from '#/components/web/PlainWebView';
import { I18n } from '#/core/text/I18n';
import { useWebBack } from './useWebBack';

type Params = { url?: string; title?: string };

/** The title that a page gives itself; undefined when it said something else. */
const titleIn = ({ nativeEvent }: PageEvent): string | undefined => {
  try {
    const { command, payload } = JSON.parse(nativeEvent.data);
    if (command === 'setTitle' && payload) return typeof payload.title === 'string' ? payload.title : '';
  } catch {
    // Not every page speaks to us.
  }
};

/** A page that its opener names, and that may give itself another title. */
export default function Nimbo4Activity() {
  const navigation = useNavigation();
  const { url = '', title = I18n.t('common.scanQrCode') } = (useRoute().params ?? {}) as Params;
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title, onBack });
  const listen = (event: PageEvent) => {
    const named = titleIn(event);
    if (named !== undefined) navigation.setParams({ title: named } as never);
  };
  return (
    <OvraWebView
      ref={view}
      source={{ uri: url }}
      navigation={navigation}
      onMessage={listen}
      mediaPlaybackRequiresUserAction={false}
    />
  );
}
