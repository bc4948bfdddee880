import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Done } from './Done';
import { RiskCard } from './RiskCard';
import { useRisks } from './useRisks';

const t = I18n.t;

/**
 * Says that the cloud has finished its repair, and lists the risks that remain. Leads to the network and to its
 * delivery report.
 */
export default function SmartCheckSuccess({ route }: ScreenProps<'SmartCheckSuccess'>) {
  const { network, networkDiagnosisId } = route.params;
  useHeader({ title: t('smartCheck.smartCheckResult'), subtitle: network.networkName });
  const query = useRisks(network, networkDiagnosisId);
  // The cached risks are from before the repair.
  const freshQuery = query.isFetchedAfterMount ? query : { ...query, data: undefined };
  const openNetwork = () => {
    trackEvent(eventRecords.evClickShowNetworkDetail);
    navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
  };
  const openReport = () => {
    trackEvent(eventRecords.evClickShowDeliveryReport);
    navigate('DeliveryReportIndex', { network });
  };
  const networkButton = (
    <Button key="network" type="primary" onPress={openNetwork}>
      {t('createNet2.openProject')}
    </Button>
  );
  const reportButton = (
    <Button key="report" onPress={openReport}>
      {t('deliverReport.title')}
    </Button>
  );
  return (
    <Screen foot={[reportButton, networkButton]}>
      <Reading query={freshQuery} failure={t('smartCheck.getSmartCheckResultFail')}>
        {({ risicoList }) => (
          <>
            <Empty
              picture={<Done />}
              title={t(`smartCheck.${risicoList.length ? 'repairOver' : 'allRepaired'}`)}
              text={risicoList.length ? t('smartCheck.remaining', { count: risicoList.length }) : undefined}
            />
            {risicoList.map((item) => (
              <RiskCard key={item.name} item={item} />
            ))}
          </>
        )}
      </Reading>
    </Screen>
  );
}
