/*
 * Opens the page at `source` in a web view, with `videoTitle` in the header. An empty or missing
 * title gives way to a general one.
 */
import { useHeader } from '#/components/header/useHeader';
import { OvraWebView } from '#/components/web/OvraWebView';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Shows a film or an example of a programme. */
export default function SmartSceneVideo({ route }: ScreenProps<'SmartSceneVideo'>) {
  const { source, videoTitle } = route.params;
  useHeader({ title: videoTitle || I18n.t('NetSceneSmart.quicklyLearn') });
  return <OvraWebView source={source} />;
}
