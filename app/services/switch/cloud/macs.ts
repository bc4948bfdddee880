import { Urls } from '#/core/constants/Urls';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import { dataOf, switchRead, whole } from './calls';

const { nimboPath } = Urls;

/**
 * Tells the cloud to read the switch's table of MAC addresses. `triggerCommonmacStatus` says "FINISH" when it has
 * ended.
 */
export const triggerCommonmac = switchRead(
  'utils.triggerGetDevMacFail',
  (sn: string) => ({ method: 'POST', route: nimboPath.triggerCommonmac(sn), data: {} }),
  whole,
);

export const triggerCommonmacStatus = switchRead(
  'utils.getTriggerStateFail',
  (sn: string): CloudRequest<{ data: { state?: string } }> => ({
    method: 'GET',
    route: nimboPath.triggerCommonmacStatus(sn),
  }),
  dataOf,
);

/** `dstMac` with dots; `dstInterface` is a port's alias, or "lag" and the number of a group. */
type MacEntry = { dstMac: string; dstInterface: string; productType?: string };

export const getMacinfo = switchRead(
  'utils.getDevMacInfoFail',
  (sn: string): CloudRequest<{ data: MacEntry[] }> => ({ method: 'GET', route: nimboPath.getMacinfo(sn) }),
  dataOf,
);
