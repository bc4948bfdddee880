import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { RunVerdict } from './RunVerdict';

/** Shows the result of an optimisation of the Wi-Fi that has just ended. A press opens the changes. */
export default function ZarSuccessPage({ route }: ScreenProps<'ZarSuccessPage'>) {
  const { network, fromNimbo = true, opResult } = route.params;
  useHeader({ title: I18n.t('zarMgr.finished'), subtitle: network.networkName });
  return (
    <Screen foot={<Button onPress={() => back(route)}>{I18n.t('common.back')}</Button>}>
      <RunVerdict percent={opResult.opPercent} points={opResult.opApNum} />
      <Rows>
        <Row
          icon="tune-vertical"
          title={I18n.t('zarMgr.changes')}
          note={I18n.t('zarMgr.changesNote')}
          onPress={() => navigate('ZarLastDetailPage', { network, fromNimbo })}
        />
      </Rows>
    </Screen>
  );
}
