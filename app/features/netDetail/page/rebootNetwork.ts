import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall, route } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { messageOf } from '#/services/device/DeviceError';
import { kestroRebootNet } from '#/services/device/restart';
import { followRestart } from './restarts';

/** The cloud's code for who may only look at a network. */
export const NO_RIGHT = 5;

/** `code` is the cloud's. */
type RebootOutcome = { success: boolean; msg: string; code?: number };

const NOBODY_ONLINE = 13021;

const rebootGroup = cloudCall((groupId: number) => ({
  method: 'GET',
  route: route`/service/api/maint/group/device/reboot?group_id=${groupId}&product_types=AP,KIV,ZOQ,PEQ,WIM&access_token=`,
  timeout: 8000,
}));

const order = async (network: NetworkRecord, fromNimbo: boolean): Promise<RebootOutcome> => {
  if (!fromNimbo) {
    try {
      await atMainDevice(network, () => kestroRebootNet(network, []));
      return { success: true, msg: '' };
    } catch (error) {
      return { success: false, msg: messageOf(error) };
    }
  }
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { success: false, msg: I18n.t('sync.noSync') };
  const { code, success, msg } = await callInTenant(network, () => rebootGroup(nimboGroupId));
  return { code, success, msg: code === NOBODY_ONLINE ? I18n.t('domain.noOnlineApTip') : msg };
};

/** Restarts the devices of a network, which its page follows until they are back. Never fails. */
export const rebootNetwork = async (network: NetworkRecord, fromNimbo: boolean): Promise<RebootOutcome> => {
  const outcome = await order(network, fromNimbo);
  if (outcome.success) await followRestart(network).catch((error) => console.log('the restart is not followed', error));
  return outcome;
};
