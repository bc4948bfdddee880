/*
 * Runs a cloud request in the tenant of a network and turns a thrown error into a failed result.
 */
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inTenantOf } from '#/model/sync/inTenantOf';
import { type CloudResult, failed } from '#/services/cloud/cloudCall';

/** Asks the cloud something about the network. Never fails. */
export const askCloud = async <R>(
  network: NetworkRecord,
  work: () => Promise<CloudResult<R>>,
): Promise<CloudResult<R>> => {
  try {
    // Without this `await`, a rejection would bypass the `catch` below.
    return await inTenantOf(network, work);
  } catch (error) {
    return failed(error) as CloudResult<R>;
  }
};
