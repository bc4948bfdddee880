import { poll } from '#/core/helpers/poll';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getNvrStatus, loginNvrByTunnel } from '#/services/cloud/cameras';
import { callInTenant } from '#/services/cloud/tenants';

const POLL_INTERVAL_MS = 3000;
const TRIES = 10;

export type SignIn = { isConnected: boolean; text: string };

/**
 * Has the cloud sign in to a recorder, waits up to half a minute, and returns whether that worked, with a text for the
 * user. The recorder's cameras are known only afterwards.
 */
export const signInToRecorder = async (network: NetworkRecord, nvrIp: string): Promise<SignIn> => {
  const groupId = network.nimboGroupId;
  const failed = (text: string): SignIn => {
    trackEvent(eventRecords.evLoginNvrFail, { groupId, nvrIp }, { network });
    return { isConnected: false, text };
  };
  const startReply = await callInTenant(network, () => loginNvrByTunnel(groupId, nvrIp));
  if (!startReply.success) return failed(startReply.msg || I18n.t('ipc.signInFailed'));
  const lastReply = await poll(
    () => callInTenant(network, () => getNvrStatus(groupId, nvrIp)),
    (reply) => !reply.success || reply.status === 'connected' || reply.status === 'error',
    { every: POLL_INTERVAL_MS, tries: TRIES },
  );
  if (!lastReply) return failed(I18n.t('ipc.signInTimeout'));
  if (lastReply.success && lastReply.status === 'connected')
    return { isConnected: true, text: I18n.t('ipc.connected') };
  return failed((lastReply.success && lastReply.nvrMsg) || lastReply.msg || I18n.t('ipc.signInFailed'));
};
