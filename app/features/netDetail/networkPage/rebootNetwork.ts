import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { noteSentAway } from '#/model/devices/sentAway';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { networkKey } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, route } from '#/services/cloud/cloudCall';
import { kestroRebootNet } from '#/services/device/restart';
import { inOwnWords } from './inOwnWords';

/** What the cloud restarts: access points and wireless routers. */
export const restartedByCloud = ['AP', 'KIV', 'ZOQ', 'PEQ', 'WIM'];

const rebootGroup = cloudCall((groupId: number) => ({
  method: 'GET',
  route: route`/service/api/maint/group/device/reboot?group_id=${groupId}&product_types=${restartedByCloud}&access_token=`,
  timeout: 8000,
}));

const throwFailure = inOwnWords('NetInfoDetail.failedReboot', 'NetInfoDetail.againTip');

const markRestarting = (network: NetworkRecord) => {
  noteSentAway(network, 'restarting');
  // What was read before is out of date.
  store.dispatch(appActions.clearCloudDeviceList());
  void queryClient.invalidateQueries({ queryKey: networkKey(network) });
};

/** Restarts the devices of a network, which its page follows until they are back. */
export const rebootNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<void> => {
  if (fromNimbo) await demandWriting(network);
  const restart = (): Promise<unknown> =>
    fromNimbo
      ? atCloud(network, rebootGroup)
      : atMainDevice(network, () => ensureSuccess(kestroRebootNet(network, [])));
  await makeChange(restart).catch((error) => {
    // The devices may be restarting all the same.
    if (error instanceof Unanswered) markRestarting(network);
    throwFailure(error);
  });
  markRestarting(network);
};
