import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { hasSessionEnded } from '#/services/device/DeviceError';
import { dataOf, type Host, type Sid } from '#/services/device/deviceCommand';
import { getMeshDevices, getMeshStatus, setMeshDevice } from '#/services/device/mesh';

/** A new router that another router hears. */
export type PairableRouter = { sn: string; mac: string; deviceType?: string; hostName?: string };

/** The address and session of the router that takes them in. */
type RouterAccess = { host: Host; sid: Sid };

/** Returns the new routers that a router hears. */
export const findPairable = async ({ host, sid }: RouterAccess) => {
  const { success, msg, data } = await getMeshDevices(host, sid);
  const routers: PairableRouter[] = data?.routelist ?? [];
  return { success, msg, routers };
};

const PAIRING_TIMEOUT_SECONDS = 180;
export const USUAL_PAIRING_SECONDS = 40;

/** Adds routers to a router's mesh and waits until they have joined. Throws if one of them hasn't. */
export const pair = async ({ host, sid }: RouterAccess, routers: PairableRouter[]): Promise<void> => {
  const macs = routers.map(({ mac }) => mac);
  // If there are none, the status tells whether an earlier try has paired them.
  if (macs.length) {
    await dataOf(setMeshDevice(host, sid, macs)).catch((error) => {
      // Else the status decides: pairing may have begun without an answer, and routers that have joined are refused.
      if (hasSessionEnded(error)) throw error;
    });
  }
  const isOver = ({ success: isRead, data, isSessionOver }: Awaited<ReturnType<typeof getMeshStatus>>) =>
    isSessionOver || (isRead && data?.pairstatus !== 'pairing');
  const pace = { every: 3000, until: Date.now() + PAIRING_TIMEOUT_SECONDS * 1000 };
  const lastStatus = await poll(() => getMeshStatus(host, sid), isOver, pace);
  // The status could not be read: throws the reason.
  if (!lastStatus?.success) await ensureSuccess(getMeshStatus(host, sid));
  const routerStates: { sn: string; status: string }[] = lastStatus?.data?.list ?? [];
  const hasJoined = ({ sn }: PairableRouter) =>
    routerStates.some((state) => state.sn === sn && state.status === 'success');
  if (lastStatus?.data?.pairstatus !== 'success' || !routers.every(hasJoined)) throw new Error(I18n.t('mesh.meshFail'));
};
