import { useHeader } from '#/components/header/useHeader';
import { CommonWebView } from '#/components/web/CommonWebView';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';

/** Whoever is on a network's Wi-Fi finds all settings on its main device's own pages. */
export default function NetHighSetting() {
  useHeader({ title: I18n.t('deviceCheck.text2') });
  return <CommonWebView webUrl={`${Urls.kestro}/`} />;
}
