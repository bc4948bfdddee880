import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import type { Tone } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Colors } from '#/core/constants/Colors';
import { useWhenInFront } from '#/core/inFront';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import { callInTenant } from '#/services/cloud/tenants';
import { isUnderWay, readLastCheck, riskKey } from './lastCheck';
import { type CheckProgress, getDiagnosisNetworkProgress } from './riskCheck';

const t = I18n.t;
const POLL_INTERVAL_MS = 5000;

const states: Record<string, { tone: Tone; text: string }> = {
  WAIT: { tone: 'neutral', text: 'waiting' },
  RUNNING: { tone: 'primary', text: 'checking' },
  OK: { tone: 'success', text: 'ok' },
  RISK: { tone: 'warning', text: 'atRisk' },
};
const uncheckedState = { tone: 'neutral', text: 'notChecked' } as const;

/**
 * Shows how far the cloud has come with checking a network for risks, and opens the result at the end. With
 * `isHistory`, shows what an earlier check has checked.
 */
export default function SmartCheck({ route }: ScreenProps<'SmartCheck'>) {
  const { network, isHistory, time } = route.params;
  useHeader({ title: t('smartCheck.smartCheck'), subtitle: network.networkName });
  const query = useRun(
    riskKey(network, 'check', route.params.networkDiagnosisId ?? 'last'),
    async () => {
      const id = route.params.networkDiagnosisId ?? (await readLastCheck(network)).networkDiagnosisId;
      if (!id) throw new Error(t('smartCheck.lastFail'));
      const progress = await ensureSuccess(callInTenant(network, () => getDiagnosisNetworkProgress(id)));
      const { state } = progress;
      if (state && state !== 'FINISH' && !isUnderWay(progress)) throw new Error(t('smartCheck.lastStuck'));
      return { ...progress, success: !!state, networkDiagnosisId: id, isRunning: state !== 'FINISH' };
    },
    POLL_INTERVAL_MS,
  );
  const { data, isFetchedAfterMount } = query;
  const { networkDiagnosisId = '', isRunning } = data ?? {};
  useWhenInFront(isFetchedAfterMount && isRunning === false && !isHistory, () =>
    replace('SmartCheckResult', { network, networkDiagnosisId }),
  );

  const openNetwork = () => {
    trackEvent(eventRecords.evSkipSmartCheck);
    navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
  };
  return (
    <Screen
      foot={isHistory ? undefined : <Button onPress={openNetwork}>{t('smartCheck.examineSmartCheckLater')}</Button>}
    >
      <Reading query={query} failure={t('smartCheck.progressFail')}>
        {({ finishPercent, checkItemGroupList = [], networkDiagnosisId }) => (
          <>
            {isHistory ? (
              <Rows>
                <Row
                  icon="check-circle"
                  iconColor={Colors.success5}
                  title={t('smartCheck.smartCheckSuccess')}
                  note={time}
                />
                <Row
                  title={t('smartCheck.smartCheckResult')}
                  onPress={() => navigate('SmartCheckResult', { network, networkDiagnosisId })}
                />
              </Rows>
            ) : (
              <RunProgress percent={finishPercent} title={t('smartCheck.smartCheckTip')} />
            )}
            {checkItemGroupList.map((group) => (
              <CheckedGroup key={group.name} group={group} />
            ))}
          </>
        )}
      </Reading>
    </Screen>
  );
}

/** Lists the items of a group, each with its state. */
function CheckedGroup({ group: { name, itemList = [] } }: { group: CheckProgress['checkItemGroupList'][number] }) {
  return (
    <Rows title={name}>
      {itemList.map((item) => {
        const { tone, text } = states[item.state] ?? uncheckedState;
        return (
          <Row key={item.name} title={item.name} right={<StatusBadge tone={tone} text={t(`smartCheck.${text}`)} />} />
        );
      })}
    </Rows>
  );
}
