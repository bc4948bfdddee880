import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { cloudNow } from '#/services/cloud/transport';
import { getDiagnosisNetworkLastState, type LastCheck } from './riskCheck';

/** A check takes some minutes. One that runs longer never ends. */
const MAX_CHECK_MS = 30 * 60000;

export const isUnderWay = ({ state, createTime = 0 }: LastCheck) =>
  !!state && state !== 'FINISH' && cloudNow() - createTime < MAX_CHECK_MS;

export const readLastCheck = (network: NetworkRecord) =>
  ensureSuccess(callInTenant(network, () => getDiagnosisNetworkLastState(network.nimboGroupId)));

/** Returns the key for reads about a network's risks. */
export const riskKey = ({ lnid }: NetworkRecord, ...more: string[]) => ['risks', lnid, ...more];

export const useLastCheck = (network: NetworkRecord) => useRead(riskKey(network, 'last'), () => readLastCheck(network));
