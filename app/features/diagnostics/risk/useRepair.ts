import { orSay } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { queryClient } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { riskKey } from './lastCheck';
import { fixAllDiagnosisRisk, getFixRiskStateCount } from './riskCheck';
import { repairState } from './risks';

const POLL_INTERVAL_MS = 5000;

/** When each repair was started, by the id of its check. */
const startTimes = new Map<string, number>();

/**
 * Returns `run`, which has the cloud repair the risks that a check has found, and the state of that repair. It also
 * follows a repair that was started earlier. `onEnd` runs when it is over.
 */
export const useRepair = (network: NetworkRecord, networkDiagnosisId: string, onEnd: () => void) => {
  const key = riskKey(network, networkDiagnosisId, 'repair');
  const readRepair = async () => {
    const answer = await callInTenant(network, () => getFixRiskStateCount(networkDiagnosisId));
    return repairState(answer, startTimes.get(networkDiagnosisId));
  };
  const { data, error, refetch } = useRun(key, readRepair, POLL_INTERVAL_MS, onEnd);
  const { run, isBusy } = useWrite(
    async () => {
      trackEvent(eventRecords.evClickOneKeyRepair, undefined, network);
      const order = changeAtCloud(network, () => fixAllDiagnosisRisk(networkDiagnosisId));
      // The repair may have begun although the answer was lost, so it is followed in any case.
      await isConfirmed(order.catch(orSay('smartCheck.onkeyRepairFail')));
      startTimes.set(networkDiagnosisId, Date.now());
      const progress = await readRepair();
      // The state of the repair is unknown, so it counts as running, and is read again.
      if (!progress.success) queryClient.setQueryData(key, { ...progress, isRunning: true });
      return { isOver: progress.success && !progress.isRunning };
    },
    key,
    ({ isOver }) => {
      if (isOver) onEnd();
    },
    { name: `repair ${networkDiagnosisId}` },
  );
  return {
    run,
    isRepairing: isBusy || !!data?.isRunning,
    /** The single repairs. Undefined while a new one starts. */
    repairs: isBusy ? undefined : data?.list,
    error,
    refetch,
  };
};
