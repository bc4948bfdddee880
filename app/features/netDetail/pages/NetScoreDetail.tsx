import { useHeader } from '#/components/header/useHeader';
import { backFromPage } from '#/components/web/backFromPage';
import { CommonWebView } from '#/components/web/CommonWebView';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isCloudAddress } from '#/services/cloud/cloudAddress';

/**
 * Shows the web page on which the cloud explains its score for the network. Any message from that page opens the
 * diagnosis, which gets the gateway's serial number (`sn`) and whether the gateway is offline (`isVuOffline`).
 */
export default function NetScoreDetail({ route }: ScreenProps<'NetScoreDetail'>) {
  const { url, network, type, sn, isVuOffline } = route.params;
  const suggest = { label: I18n.t('netQuality.iHaveSuggestion'), onPress: () => navigate('Suggestion', { network }) };
  useHeader({
    title: I18n.t('netQuality.netScoreDetail'),
    subtitle: network.networkName,
    onBack: backFromPage,
    right: !Constant.isIntlVersion() && suggest,
  });
  return (
    <CommonWebView
      webUrl={url}
      _onMessage={({ nativeEvent }) => {
        if (!isCloudAddress(nativeEvent.url)) return;
        navigate('NetDiagnosis', { network, type, sn, isVuOffline, showLeftButton: true });
      }}
    />
  );
}
