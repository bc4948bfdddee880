import { commonDelay } from '#/core/helpers/time';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type DeviceLog, getDevConfigState } from '#/services/cloud/sceneConfig';
import { cloudNow } from '#/services/cloud/transport';

/** In milliseconds. */
const EVERY = 2000;
/** So long devices may take for a whole scene, in milliseconds. */
const LONGEST = 180000;

export const isPending = ({ status }: DeviceLog) => status === 'RUNNING' || status === 'QUEUE';

/**
 * Waits until the devices have done what they were told last. Until then nobody sees it, and a scene takes the place of all that
 * they hold: whoever writes meanwhile would lose his change to it, or take it away again.
 */
export const untilSettled = async (network: NetworkRecord): Promise<void> => {
  const begin = Date.now();
  const isBusy = async () => {
    const { data } = await atCloud(network, (groupId) => getDevConfigState(groupId, { page: 0, perPage: 100 }));
    const from = cloudNow() - LONGEST;
    return !!data?.execDevLogs?.some((command) => command.createTime > from && isPending(command));
  };
  while (Date.now() - begin < LONGEST && (await isBusy().catch(() => false))) await commonDelay(EVERY);
};
