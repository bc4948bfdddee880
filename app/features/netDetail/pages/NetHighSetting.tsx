import { useHeader } from '#/components/header/useHeader';
import { CommonWebView } from '#/components/web/CommonWebView';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';

/** The main device's own pages, with all settings. The phone has to be on the network's Wi-Fi. */
export default function NetHighSetting() {
  useHeader({ title: I18n.t('deviceCheck.text2') });
  return <CommonWebView webUrl={`${Urls.kestro}/`} />;
}
