import { useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { MixSceneTip } from '#/components/network/MixSceneTip';
import { ServicedPage, type ServicedPageRef } from '#/components/web/ServicedPage';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isMixAP } from '#/model/catalog/deviceKinds';
import { diagnosisPage } from './diagnosisPage';

/**
 * Shows the web page on which the cloud examines the whole network and says what is wrong. `isShowTip`: with a button
 * for feedback. `PanRes`: only passed on to the web page.
 */
export default function NetDiagnosis({ route }: ScreenProps<'NetDiagnosis'>) {
  const t = I18n.t;
  const { network, isShowTip, PanRes = false } = route.params;
  const page = useRef<ServicedPageRef>(null);
  const feedback = {
    label: t('netInfo.feedback'),
    icon: 'message-alert',
    onPress: () => navigate('Suggestion', { network }),
  };
  useHeader({
    title: t('netInfo.wholeNetDiagnosis'),
    subtitle: network.networkName,
    onBack: () => page.current?.newGoBack(),
    right: isShowTip && !Constant.isIntlVersion() && feedback,
  });
  return (
    <>
      {isMixAP(network) ? (
        <MixSceneTip
          text={t('mixScene.netDiagnosisTip')}
          explainText={t('mixScene.netDiagnosisExplain')}
          type="netDiagnose"
          rightIcon
          modalbox={{ minHeight: 330 }}
        />
      ) : null}
      <ServicedPage ref={page} uri={diagnosisPage(route.params)} onLoaded={(tell) => tell({ PanRes })} />
    </>
  );
}
