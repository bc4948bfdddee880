/*
 * Asks the cloud for one programme's introduction, in the network's tenant and under a read key
 * that names both network and programme.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIntroduction } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';

/** Reads the introduction of a programme. */
export const useIntroduction = (network: NetworkRecord, key: string) =>
  useRead(['introduction', network.lnid, key], async () => {
    const { data } = await ensureSuccess(callInTenant(network, () => getSmartSceneIntroduction(network, [key])));
    // One key was sent, so the first entry is taken.
    return { introduction: data?.[0] };
  });
