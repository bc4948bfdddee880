/*
 * Opens the demonstration page in a web view where media may start without a tap. The address gets
 * no session, and the ref lets both ways back go through the page first.
 */
import { useHeader } from '#/components/header/useHeader';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { useWebBack } from './useWebBack';

/** A demonstration of the cloud, which needs no network. */
export default function OvraDemo() {
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title: I18n.t('knowledge.ovraDemoTitle'), onBack });
  return (
    <OvraWebView
      ref={view}
      source={{ uri: `${Urls.nimbo4}/admin/config/ovraDemo?newVision=1` }}
      mediaPlaybackRequiresUserAction={false}
    />
  );
}
