/*
 * Shows that an optimisation runs and warns of a brief loss of Wi-Fi. It reads nothing and doesn't
 * follow the run, so it stays as it is until the user leaves by the button or the header. That
 * makes it a plain end point after a start.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** The cloud is optimising the network. The tool shows the result when it is opened again. */
export default function OptimizeNetEn({ route }: ScreenProps<'OptimizeNetEn'>) {
  useHeader({ title: I18n.t('OptimizeIntl.title'), subtitle: route.params.network.networkName });
  return (
    <Screen foot={<Button onPress={() => back(route)}>{I18n.t('OptimizeIntl.optimizing.button')}</Button>}>
      <RunProgress title={I18n.t('OptimizeIntl.optimizing.tip1')} note={I18n.t('OptimizeIntl.optimizing.tip2')}>
        <Row icon="wifi" title={I18n.t('optimizeNet.briefLoss')} note={I18n.t('optimizeNet.briefLossNote')} />
      </RunProgress>
    </Screen>
  );
}
