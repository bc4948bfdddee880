import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

/** What the screens read of a network's cameras and recorders: a write renews all of it. */
export const cameraKey = ({ lnid }: NetworkRecord) => ['netCameras', lnid] as const;

/** The cloud's answer; its refusal is a failure. */
export const demandOf = async <R>(network: NetworkRecord, call: () => Promise<CloudResult<R>>) => {
  const reply = await callInTenant(network, call);
  if (!reply.success) throw new Error(reply.msg);
  return reply;
};
