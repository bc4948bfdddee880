import { accepted, Unanswered } from '#/core/accepted';
import { makeChange } from '#/core/surely';
import { atCloud } from '#/model/cloud/atCloud';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, route } from '#/services/cloud/cloudCall';
import { kestroRebootNet } from '#/services/device/restart';
import { inOwnWords } from './inOwnWords';
import { followRestart } from './restarts';

/** What the cloud restarts: access points and wireless routers. */
export const restartedByCloud = ['AP', 'KIV', 'ZOQ', 'PEQ', 'WIM'];

const rebootGroup = cloudCall((groupId: number) => ({
  method: 'GET',
  route: route`/service/api/maint/group/device/reboot?group_id=${groupId}&product_types=${restartedByCloud}&access_token=`,
  timeout: 8000,
}));

const failure = inOwnWords('NetInfoDetail.failedReboot', 'NetInfoDetail.againTip');

/** Restarts the devices of a network, which its page follows until they are back. */
export const rebootNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
  const order = (): Promise<unknown> =>
    fromNimbo ? atCloud(network, rebootGroup) : atMainDevice(network, () => accepted(kestroRebootNet(network, [])));
  const follow = () => followRestart(network).catch((error) => console.log('the restart is not followed', error));
  await makeChange(order).catch(async (error) => {
    // They may be on their way down all the same.
    if (error instanceof Unanswered) await follow();
    failure(error);
  });
  await follow();
};
