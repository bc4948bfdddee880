import { Unanswered } from '#/core/changes/ensureSuccess';
import { commonDelay } from '#/core/helpers/time';
import { readUsers } from '#/model/scene/smart/limits';
import { type Following, updateWifiDependents } from '#/model/scene/smart/wifiAlong';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

/**
 * What a form edits, unless it is a new SSID. `last`: how that was before the last write; `settled`: how it was when all that belongs to it
 * was last with it; `isHalfway`: some of that may be elsewhere now; `isOpen`: nobody knows what became of a write.
 */
export type WifiFormState = Following & {
  ssid?: Ssid;
  last?: Ssid;
  settled?: Ssid;
  isHalfway?: boolean;
  isOpen?: boolean;
};

/** Whether leaving the form may leave something behind. */
export const isUnfinished = ({ isHalfway, isOpen }: WifiFormState): boolean => !!isHalfway || !!isOpen;

/** Saves or deletes what a form edits. */
export const finishing = async <T>(trail: WifiFormState, work: Promise<T>): Promise<T> => {
  try {
    const result = await work;
    trail.isOpen = false;
    return result;
  } catch (error) {
    trail.isOpen ||= error instanceof Unanswered;
    throw error;
  }
};

export const lastOf = ({ last, ssid }: WifiFormState): Ssid | undefined => last ?? ssid;
export const settledOf = ({ settled, ssid }: WifiFormState): Ssid | undefined => settled ?? ssid;

/** On site there may be no Internet, in milliseconds. */
const PATIENCE = 5000;

export const vlanOf = ({ vlanId }: Partial<Ssid>): string => `${vlanId || 1}`;

/** Before a write. `next`: what is written over the SSID; nothing when it is deleted. */
export const recordBeforeWrite = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  trail: WifiFormState,
  now: Ssid,
  next?: Partial<Ssid>,
) => {
  trail.last = now;
  if (trail.ssid) trail.settled ??= now;
  const [vlan, to] = [vlanOf(now), next && vlanOf({ ...now, ...next })];
  const isLeaving = vlan !== '1' && (vlan !== to || !!trail.users);
  if (!network.nimboGroupId || !isLeaving) return;
  const reading = readUsers(network).catch(() => undefined);
  const users = await (fromNimbo ? reading : Promise.race([reading, commonDelay(PATIENCE)]));
  if (!users) return;
  trail.users = { ...users, addresses: new Map([...(trail.users?.addresses ?? []), ...users.addresses]) };
};

/** Whether all that belongs to an SSID is where it is `now`. */
export const isSettled = (trail: WifiFormState, areGuests: (ssid: Ssid) => boolean, now: Ssid): boolean => {
  const before = settledOf(trail);
  const placeOf = (ssid: Ssid) => [ssid.ssidName, vlanOf(ssid), areGuests(ssid)].join('\n');
  return !trail.isHalfway && !!before && placeOf(before) === placeOf(now);
};

/** What holds in its VLAN follows an SSID; without `now` it is deleted. */
export const updateDependents = async (
  network: NetworkRecord,
  trail: WifiFormState,
  areGuests: (ssid: Ssid) => boolean,
  now?: Ssid,
) => {
  const before = settledOf(trail);
  const placeOf = (ssid?: Ssid) => ssid && { name: ssid.ssidName, vlan: vlanOf(ssid) };
  const followed = {
    was: placeOf(before),
    is: placeOf(now),
    wereGuests: !!before && areGuests(before),
    isGuests: !!now && areGuests(now),
    wlanId: Number((now ?? lastOf(trail))?.wlanId) || undefined,
  };
  trail.isHalfway = true;
  await updateWifiDependents(network, followed, trail);
  Object.assign(trail, { settled: now, closed: undefined, users: undefined, isHalfway: false });
};
