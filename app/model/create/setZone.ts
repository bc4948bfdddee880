import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { kestroGetTimeZone, kestroSetTimeZone } from '#/services/device/timeZone';
import { supportsTimeZone } from './perpareCreateNetData';
import { phoneZone } from './phoneZone';
import { type CreationStep, done, type Site, stepOutcomeOf, takeInTurn } from './steps';
import type { StepOutcome } from './types';

const zoneStep = (site: Site): CreationStep => {
  const { host, timeStamp, networkId } = site;
  const { timezone, zonename } = phoneZone();
  return {
    isDone: async () => {
      const { data } = await ensureSuccess(kestroGetTimeZone(host, site.sid));
      return data?.zonename === zonename && `${data.networkId}` === networkId;
    },
    run: async () => {
      const reply = await kestroSetTimeZone(host, site.sid, timeStamp, networkId, timezone, zonename);
      return stepOutcomeOf({ ...(reply.isRefused && { code: -1 }), ...reply }, Errorcode.pzxa_setNetworkTimeout);
    },
  };
};

/** Gives new devices the phone's time zone: their schedules depend on it. */
export const setZone = async (site: Site): Promise<StepOutcome> => {
  const { host, networkData } = site;
  // The device may not have answered during the discovery.
  networkData.isSupportTimeZone ??= await supportsTimeZone(host, site.sid);
  return networkData.isSupportTimeZone ? takeInTurn([zoneStep(site)]) : done;
};
