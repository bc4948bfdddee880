import { accepted, Refused, Unanswered } from '#/core/accepted';
import { makeChange } from '#/core/surely';
import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, route } from '#/services/cloud/cloudCall';
import { kestroRebootNet } from '#/services/device/restart';
import { followRestart } from './restarts';

const NOBODY_ONLINE = 13021;

const rebootGroup = cloudCall((groupId: number) => ({
  method: 'GET',
  route: route`/service/api/maint/group/device/reboot?group_id=${groupId}&product_types=AP,KIV,ZOQ,PEQ,WIM&access_token=`,
  timeout: 8000,
}));

const order = (network: NetworkRecord, fromNimbo: boolean): Promise<unknown> =>
  fromNimbo
    ? changeAtCloud(network, rebootGroup)
    : makeChange(() => atMainDevice(network, () => accepted(kestroRebootNet(network, []))));

/** Restarts the devices of a network, which its page follows until they are back. */
export const rebootNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<void> => {
  const follow = () => followRestart(network).catch((error) => console.log('the restart is not followed', error));
  try {
    await order(network, fromNimbo);
  } catch (error) {
    // They may be on their way down all the same.
    if (error instanceof Unanswered) await follow();
    const isNobodyThere = error instanceof Refused && error.code === NOBODY_ONLINE;
    throw isNobodyThere ? new Error(I18n.t('domain.noOnlineApTip')) : error;
  }
  await follow();
};
