import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { riskKey } from './lastCheck';
import { getDiagnosisNetworkResult } from './riskCheck';
import { risksIn } from './risks';

/** What a check has found and nobody has repaired yet. */
export const useRisks = (network: NetworkRecord, networkDiagnosisId: string) =>
  useRead(riskKey(network, networkDiagnosisId, 'result'), async () => {
    const { list, ...reply } = await callInTenant(network, () =>
      getDiagnosisNetworkResult(networkDiagnosisId, true, true),
    );
    // Without its list an answer says nothing of the risks.
    return { ...reply, success: reply.success && !!list, risicoList: risksIn(list) };
  });
