import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { inTurn } from '#/core/helpers/inTurn';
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

type PairingStatus = { pairstatus?: string; list?: { sn: string; status: string }[] };

const joinedSnsOf = (status?: PairingStatus): string[] =>
  (status?.list ?? []).filter((router) => router.status === 'success').map(({ sn }) => sn);

/**
 * Waits until a router pairs with no others, and returns the serial numbers of those that have joined it in its last
 * pairing. Throws if it doesn't tell.
 */
const awaitPairing = async ({ host, sid }: RouterAccess): Promise<string[]> => {
  const isOver = ({ success: isRead, data, isSessionOver }: Awaited<ReturnType<typeof getMeshStatus>>) =>
    isSessionOver || (isRead && data?.pairstatus !== 'pairing');
  const pace = { every: 3000, until: Date.now() + PAIRING_TIMEOUT_SECONDS * 1000 };
  const lastStatus = await poll(() => getMeshStatus(host, sid), isOver, pace);
  // The status could not be read: throws the reason.
  if (!lastStatus?.success) await ensureSuccess(getMeshStatus(host, sid));
  return joinedSnsOf(lastStatus?.data);
};

/** Returns the serial numbers of the routers that have joined a router in its last pairing, which may still run. */
export const readJoinedSns = async (access: RouterAccess): Promise<string[]> => {
  const { data } = await getMeshStatus(access.host, access.sid);
  return data?.pairstatus === 'pairing' ? awaitPairing(access) : joinedSnsOf(data);
};

const readNewSns = async (access: RouterAccess): Promise<string[]> => {
  const { success: isRead, msg, routers } = await findPairable(access);
  if (!isRead) throw new Error(msg);
  return routers.map(({ sn }) => sn);
};

/**
 * Adds routers to a router's mesh, and returns those that have joined once that is over. Throws if nobody knows. A
 * router knows only its last pairing, so a second one waits for the first.
 */
export const letJoin = (access: RouterAccess, routers: PairableRouter[]): Promise<PairableRouter[]> =>
  inTurn('pairing of routers', async () => {
    // An earlier try may have paired some of them without an answer.
    const earlierSns = await readJoinedSns(access);
    const isInStatus = ({ sn }: PairableRouter) => earlierSns.includes(sn);
    // Those that have been reset since then are new again.
    const newSns = routers.some(isInStatus) ? await readNewSns(access) : [];
    const hasJoinedBefore = (router: PairableRouter) => isInStatus(router) && !newSns.includes(router.sn);
    const otherRouters = routers.filter((router) => !hasJoinedBefore(router));
    if (!otherRouters.length) return routers;

    const macs = otherRouters.map(({ mac }) => mac);
    const isTaken = await dataOf(setMeshDevice(access.host, access.sid, macs)).then(
      () => true,
      (error) => {
        // Else the status decides: pairing may have begun without an answer.
        if (hasSessionEnded(error)) throw error;
        return false;
      },
    );
    const joinedSns = await awaitPairing(access);
    // If pairing hasn't begun, the status is still the earlier one.
    const hasJoinedNow = (router: PairableRouter) => joinedSns.includes(router.sn) && (isTaken || !isInStatus(router));
    return routers.filter((router) => hasJoinedBefore(router) || hasJoinedNow(router));
  });

/** Adds routers to a router's mesh and waits until they have joined. Throws if one of them hasn't. */
export const pair = async (access: RouterAccess, routers: PairableRouter[]): Promise<void> => {
  const joinedRouters = await letJoin(access, routers);
  if (joinedRouters.length < routers.length) throw new Error(I18n.t('mesh.meshFail'));
};
