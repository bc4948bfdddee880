import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { kestroGetTimeZone, kestroSetTimeZone } from '#/services/device/timeZone';
import { supportsTimeZone } from './perpareCreateNetData';
import { phoneZone } from './phoneZone';
import { type CreationStep, done, runCreationSteps, type SetupTarget, stepOutcomeOf } from './steps';
import type { StepOutcome } from './types';

const zoneStep = (target: SetupTarget): CreationStep => {
  const { host, timeStamp, networkId } = target;
  const { timezone, zonename } = phoneZone();
  return {
    isDone: async () => {
      const { data } = await ensureSuccess(kestroGetTimeZone(host, target.sid));
      return data?.zonename === zonename && `${data.networkId}` === networkId;
    },
    run: async () => {
      const reply = await kestroSetTimeZone(host, target.sid, timeStamp, networkId, timezone, zonename);
      return stepOutcomeOf({ ...(reply.isRefused && { code: -1 }), ...reply }, Errorcode.pzxa_setNetworkTimeout);
    },
  };
};

/** Gives new devices the phone's time zone: their schedules depend on it. */
export const setZone = async (target: SetupTarget): Promise<StepOutcome> => {
  const { host, networkData } = target;
  // The device may not have answered during the discovery.
  networkData.isSupportTimeZone ??= await supportsTimeZone(host, target.sid);
  return networkData.isSupportTimeZone ? runCreationSteps([zoneStep(target)]) : done;
};
