import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { riskKey } from './lastCheck';
import { getDiagnosisNetworkProgress, getDiagnosisNetworkResult } from './riskCheck';
import { countUnchecked, risksIn } from './risks';

export const risksKey = (network: NetworkRecord, networkDiagnosisId: string) =>
  riskKey(network, networkDiagnosisId, 'result');

/** What a check has found and nobody has repaired yet, and how much it could not look at. */
export const useRisks = (network: NetworkRecord, networkDiagnosisId: string) =>
  useRead(risksKey(network, networkDiagnosisId), async () => {
    const { list, ...reply } = await callInTenant(network, () =>
      getDiagnosisNetworkResult(networkDiagnosisId, true, true),
    );
    // Without its list an answer says nothing of the risks.
    if (!reply.success || !list) return { ...reply, success: false, risicoList: [], unchecked: 0 };
    const progress = await callInTenant(network, () => getDiagnosisNetworkProgress(networkDiagnosisId));
    const { success, msg, checkItemGroupList } = progress;
    return { success, msg, risicoList: risksIn(list), unchecked: countUnchecked(checkItemGroupList) };
  });
