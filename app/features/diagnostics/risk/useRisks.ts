import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { riskKey } from './lastCheck';
import { getDiagnosisNetworkProgress, getDiagnosisNetworkResult } from './riskCheck';
import { countUnchecked, risksIn } from './risks';

const risksKey = (network: NetworkRecord, networkDiagnosisId: string) => riskKey(network, networkDiagnosisId, 'result');

/** Reads the unrepaired risks of a check, and how many items it could not check. */
export const useRisks = (network: NetworkRecord, networkDiagnosisId: string) =>
  useRead(risksKey(network, networkDiagnosisId), async () => {
    const readResult = () => getDiagnosisNetworkResult(networkDiagnosisId, true, true);
    const risicoList = risksIn(demandList((await ensureSuccess(callInTenant(network, readResult))).list));
    const progress = await ensureSuccess(callInTenant(network, () => getDiagnosisNetworkProgress(networkDiagnosisId)));
    return { risicoList, unchecked: countUnchecked(progress.checkItemGroupList) };
  });
