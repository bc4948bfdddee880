import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { useWrite } from '#/core/useWrite';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { riskKey } from './lastCheck';
import { fixAllDiagnosisRisk, getFixRiskStateCount } from './riskCheck';
import { repairState } from './risks';

const EVERY = 5000;

/** When the cloud has accepted repairs, by their checks. */
const accepted = new Map<string, number>();

/** The repair of a check's risks, which runs in the cloud: begins it, and follows one that is under way. */
export const useRepair = (network: NetworkRecord, networkDiagnosisId: string, onEnd: () => void) => {
  const key = riskKey(network, networkDiagnosisId, 'repair');
  const read = async () => {
    const answer = await callInTenant(network, () => getFixRiskStateCount(networkDiagnosisId));
    return repairState(answer, accepted.get(networkDiagnosisId));
  };
  const { data, error, refetch } = useRun(key, read, EVERY, onEnd);
  const { run, isBusy } = useWrite(
    async () => {
      trackEvent(eventRecords.evClickOneKeyRepair, undefined, network);
      // The request doesn't name the network.
      await demandWriting(network);
      const begun = await callInTenant(network, () => fixAllDiagnosisRisk(networkDiagnosisId));
      if (begun.success) accepted.set(networkDiagnosisId, Date.now());
      const progress = await read();
      // It may have begun although the answer was lost.
      if (!begun.success && !progress.isRunning) {
        const isRefused = progress.success;
        throw new Error(
          (isRefused && begun.msg) || I18n.t(`smartCheck.${isRefused ? 'onkeyRepairFail' : 'repairUnknown'}`),
        );
      }
      // It has, though nobody tells how far it is: it is asked for again.
      if (!progress.success) queryClient.setQueryData(key, { ...progress, isRunning: true });
      return progress;
    },
    key,
    (progress) => {
      if (progress.success && !progress.isRunning) onEnd();
    },
    `repair ${networkDiagnosisId}`,
  );
  return {
    run,
    isRepairing: isBusy || !!data?.isRunning,
    /** The single repairs; none while a new one begins. */
    repairs: isBusy ? undefined : data?.list,
    error,
    refetch,
  };
};
