/*
 * Reads and sets the loop protection of switches through the cloud, in two forms. A smart switch
 * has one setting for the whole device, a plain boolean. A managed switch has an on/off state plus
 * rows for single ports, and `lgpSupportNimbo` tells whether it offers that; its answer is also
 * false if the request fails, so check `success` to tell the two apart.
 */
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { dataOf, SWITCH_TIMEOUT_MS, switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

/** Whether the loop protection of a smart switch is on. */
export const getPortLoopNimbo = switchRead(
  'utils.getLoopProtectFail',
  (sn: string): CloudRequest<{ data: boolean }> => ({ method: 'GET', route: nimboPath.getPortLoopNimbo(sn) }),
  ({ data }) => data ?? false,
);

export const restPortLoopNimbo = switchWrite(
  'utils.updateLoopProtectFail',
  (data: { enable: boolean }, sn: string) => ({
    method: 'PUT',
    route: nimboPath.restPortLoopNimbo(sn),
    data,
    quiet: true,
  }),
);

/** Whether a managed switch has loop protection for single ports. */
export const lgpSupportNimbo = cloudCall(
  (sn: string): CloudRequest<{ support: boolean }> => ({
    method: 'GET',
    route: nimboPath.lgpSupportUrl(sn),
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1, msg: I18n.t('utils.lgpSupportFail'), support: false },
  }),
  ({ code, msg, support }) => ({ code, msg, support: support ?? false }),
);

/**
 * A row names its port by `alias`, not by number.
 */
export type LoopRow = { alias: string; errorHandleType: 'shutdown-port' | 'disable'; detectType?: 'loop-detect' };

/** `switch`: whether the protection is on. */
type LoopGuard = { switch: boolean; confList: LoopRow[] };

export const getlgpNimbo = switchRead(
  () => I18n.t('utils.lgpReadFail'),
  (sn: string): CloudRequest<{ data: LoopGuard }> => ({ method: 'GET', route: nimboPath.getLgpUrl(sn) }),
  dataOf,
);

/**
 * The state goes into the address and the rows into the body, so changing one still means passing
 * both. `getlgpNimbo` returns them together as `switch` and `confList`.
 */
export const lgpUpdateNIMBO = switchWrite(
  () => I18n.t('utils.lgpWriteFail'),
  (data: LoopRow[], sn: string, isOn: boolean) => ({
    method: 'POST',
    route: nimboPath.lgpUpdateUrl(sn, isOn),
    data,
    quiet: true,
  }),
);
