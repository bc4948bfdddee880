import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Empty } from '#/components/screen/Empty';
import { Intro } from '#/components/screen/Intro';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { orSay } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { formatDateTime } from '#/core/helpers/format';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { atCloud } from '#/model/cloud/atCloud';
import { isUnderWay, riskKey, useLastCheck } from './lastCheck';
import { type LastCheck, startDiagnosisNetwork } from './riskCheck';

const t = I18n.t;

/**
 * Lets the user have the cloud check a network for risks, or open the last check. Without a login, or if the network
 * isn't in the cloud, says that the check needs it.
 */
export default function SmartCheckIndex({ route }: ScreenProps<'SmartCheckIndex'>) {
  const { network } = route.params;
  useHeader({ title: t('smartCheck.smartCheck'), subtitle: network.networkName });
  const query = useLastCheck(network);
  const { run, isBusy } = useWrite(
    async () => {
      trackEvent(eventRecords.evClickStartSmartCheckInToolboxMenu, undefined, network);
      // If an earlier request has started a check but got no answer, the cloud returns that check.
      return retryUntilAnswered(() => atCloud(network, startDiagnosisNetwork)).catch(orSay('smartCheck.startFail'));
    },
    riskKey(network, 'last'),
    ({ networkDiagnosisId }) => navigate('SmartCheck', { network, networkDiagnosisId }),
    { name: `smartCheck ${network.lnid}` },
  );
  if (needGoToLogin(network)) {
    return (
      <Screen>
        <Empty
          icon="jiyunduan"
          title={t('smartCheck.needsLogin')}
          text={t('smartCheck.needsCloud')}
          action={t('components.login')}
          onAction={gotoLogin}
        />
      </Screen>
    );
  }
  if (!network.nimboGroupId) {
    return (
      <Screen>
        <Empty icon="jiyunduan" title={t('smartCheck.notInCloud')} text={t('smartCheck.needsCloud')} />
      </Screen>
    );
  }
  const isRunning = !!query.data && isUnderWay(query.data);
  return (
    <Screen
      centred
      foot={
        isRunning
          ? undefined
          : (lookOnlyNote(network) ?? (
              <Button type="primary" loading={isBusy} onPress={run}>
                {t('smartCheck.start')}
              </Button>
            ))
      }
    >
      <Intro icon="anquan" text={t('smartCheck.tip')} />
      <Reading query={query} failure={t('smartCheck.lastFail')} isEmpty={({ state }) => !state}>
        {(lastCheck) => (
          <LastCheckRow lastCheck={lastCheck} onPress={(params) => navigate('SmartCheck', { network, ...params })} />
        )}
      </Reading>
    </Screen>
  );
}

type LastCheckProps = {
  lastCheck: LastCheck;
  onPress: (params: { networkDiagnosisId?: string; isHistory?: boolean; time?: string }) => void;
};

/** Shows the last check of the network. A press opens it, unless it has got stuck. */
function LastCheckRow({ lastCheck, onPress }: LastCheckProps) {
  const { state, networkDiagnosisId, createTime } = lastCheck;
  const time = formatDateTime(createTime ?? 0, 'yyyy-MM-dd hh:mm');
  const isOver = state === 'FINISH';
  const isStuck = !isOver && !isUnderWay(lastCheck);
  const open = () => {
    if (isOver) trackEvent(eventRecords.evClickLastHistory);
    onPress({ networkDiagnosisId, ...(isOver && { isHistory: true, time }) });
  };
  const statusTitle = t(`smartCheck.${isOver ? 'last' : 'running'}`);
  return (
    <Rows>
      {isStuck ? (
        <Row icon="exclamation-circle" title={t('smartCheck.lastStuck')} note={time} />
      ) : (
        <Row icon={isOver ? 'lishi' : 'progress-clock'} title={statusTitle} note={time} onPress={open} />
      )}
    </Rows>
  );
}
