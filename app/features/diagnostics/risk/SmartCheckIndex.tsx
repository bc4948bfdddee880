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

/** Starts a check, and opens the last one. */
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
        {(last) => <Last last={last} onPress={(params) => navigate('SmartCheck', { network, ...params })} />}
      </Reading>
    </Screen>
  );
}

type LastProps = {
  last: LastCheck;
  onPress: (params: { networkDiagnosisId?: string; isHistory?: boolean; time?: string }) => void;
};

function Last({ last, onPress }: LastProps) {
  const { state, networkDiagnosisId, createTime } = last;
  const time = formatDateTime(createTime ?? 0, 'yyyy-MM-dd hh:mm');
  const isOver = state === 'FINISH';
  const open = () => {
    if (isOver) trackEvent(eventRecords.evClickLastHistory);
    onPress({ networkDiagnosisId, ...(isOver && { isHistory: true, time }) });
  };
  const isStuck = !isOver && !isUnderWay(last);
  return (
    <Rows>
      <Row
        icon={isStuck ? 'exclamation-circle' : isOver ? 'lishi' : 'progress-clock'}
        title={t(`smartCheck.${isStuck ? 'lastStuck' : isOver ? 'last' : 'running'}`)}
        note={time}
        onPress={isStuck ? undefined : open}
      />
    </Rows>
  );
}
