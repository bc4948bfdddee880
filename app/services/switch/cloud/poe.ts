import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, failText } from '#/services/cloud/cloudCall';
import { dataOf, SWITCH_TIMEOUT_MS, switchRead, whole } from './calls';

const { nimboPath } = Urls;

/** Tells the cloud to read the power of the ports. `isruningPort` returns true until that has ended. */
export const triggerPort = switchRead(
  'utils.triggerGetPoeDataFail',
  (sn: string, flag: boolean) => ({ method: 'POST', route: nimboPath.triggerPort(sn, flag), data: {} }),
  whole,
);

export const isruningPort = switchRead(
  'utils.nimboSureGettingPoeFail',
  (sn: string): CloudRequest<{ data: boolean }> => ({ method: 'GET', route: nimboPath.isruningPort(sn) }),
  dataOf,
);

/** The power of the whole switch, in watts. */
type PoePower = { maxPower: number; curPower: number; updateTime?: number };

export const getPoePwr = switchRead(
  'utils.wholeDevPoePowerFail',
  (sn: string): CloudRequest<{ data: PoePower }> => ({ method: 'GET', route: nimboPath.poePwr(sn) }),
  dataOf,
);

const restartResultOf = ({ code }: { code?: number }) => ({
  code,
  msg: I18n.t(code === 0 ? 'utils.devRebootPoeSuccess' : 'utils.devRebootPoeFail'),
  data: null,
});

/** Switches the power of a smart switch's port off and on again. */
export const restartPort = cloudCall(
  (data: { sn: string; portId: number | string }) => ({
    method: 'POST',
    route: nimboPath.restartPort,
    data,
    timeout: SWITCH_TIMEOUT_MS,
    quiet: true,
    failure: failText('utils.devRebootPoeFail'),
  }),
  restartResultOf,
);

/** Switches the power of ports of a managed switch off and on again. */
export const restartPortFep = cloudCall(
  (data: { sn: string; aliasList: string[] }) => ({
    method: 'POST',
    route: nimboPath.restartPortFep(data.sn),
    data,
    timeout: SWITCH_TIMEOUT_MS,
    quiet: true,
    failure: failText('utils.devRebootPoeFail'),
  }),
  restartResultOf,
);
