import { Unanswered } from '#/core/changes/ensureSuccess';
import { commonDelay } from '#/core/helpers/time';
import { readUsers } from '#/model/scene/smart/limits';
import { type DependentsProgress, updateWifiDependents } from '#/model/scene/smart/wifiAlong';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

export type WifiFormState = DependentsProgress & {
  /** The Wi-Fi when the form was opened. Missing for a new one. */
  ssid?: Ssid;
  /** The Wi-Fi before the last write. */
  last?: Ssid;
  /** The Wi-Fi when its limits, routes and guest rules last matched it. */
  settled?: Ssid;
  /** They may not match now. */
  isHalfway?: boolean;
  /** A write got no answer. */
  isOpen?: boolean;
};

/** Whether a change may be incomplete. */
export const isUnfinished = ({ isHalfway, isOpen }: WifiFormState): boolean => !!isHalfway || !!isOpen;

/** Notes in `state` whether the form's save or deletion got an answer. */
export const finishing = async <T>(state: WifiFormState, work: Promise<T>): Promise<T> => {
  try {
    const result = await work;
    state.isOpen = false;
    return result;
  } catch (error) {
    state.isOpen ||= error instanceof Unanswered;
    throw error;
  }
};

export const lastOf = ({ last, ssid }: WifiFormState): Ssid | undefined => last ?? ssid;
export const settledOf = ({ settled, ssid }: WifiFormState): Ssid | undefined => settled ?? ssid;

/** On site there may be no Internet. */
const USERS_TIMEOUT_MS = 5000;

export const vlanOf = ({ vlanId }: Partial<Ssid>): string => `${vlanId || 1}`;

/** Notes the SSID and the users of its VLAN before a write. `nextSsid`: the changes; missing if it is deleted. */
export const recordBeforeWrite = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  state: WifiFormState,
  currentSsid: Ssid,
  nextSsid?: Partial<Ssid>,
) => {
  state.last = currentSsid;
  if (state.ssid) state.settled ??= currentSsid;
  const [vlan, to] = [vlanOf(currentSsid), nextSsid && vlanOf({ ...currentSsid, ...nextSsid })];
  const isLeaving = vlan !== '1' && (vlan !== to || !!state.users);
  if (!network.nimboGroupId || !isLeaving) return;
  const reading = readUsers(network).catch(() => undefined);
  const users = await (fromNimbo ? reading : Promise.race([reading, commonDelay(USERS_TIMEOUT_MS)]));
  if (!users) return;
  state.users = { ...users, addresses: new Map([...(state.users?.addresses ?? []), ...users.addresses]) };
};

/** Whether the SSID's limits, routes and guest rules match it as it is `currentSsid`. */
export const isSettled = (state: WifiFormState, areGuests: (ssid: Ssid) => boolean, currentSsid: Ssid): boolean => {
  const before = settledOf(state);
  const placeOf = (ssid: Ssid) => [ssid.ssidName, vlanOf(ssid), areGuests(ssid)].join('\n');
  return !state.isHalfway && !!before && placeOf(before) === placeOf(currentSsid);
};

/** Updates the SSID's limits, routes and guest rules. Without `currentSsid`, it was deleted. */
export const updateDependents = async (
  network: NetworkRecord,
  state: WifiFormState,
  areGuests: (ssid: Ssid) => boolean,
  currentSsid?: Ssid,
) => {
  const before = settledOf(state);
  const placeOf = (ssid?: Ssid) => ssid && { name: ssid.ssidName, vlan: vlanOf(ssid) };
  const change = {
    oldBusiness: placeOf(before),
    newBusiness: placeOf(currentSsid),
    wereGuests: !!before && areGuests(before),
    isGuests: !!currentSsid && areGuests(currentSsid),
    wlanId: Number((currentSsid ?? lastOf(state))?.wlanId) || undefined,
  };
  state.isHalfway = true;
  await updateWifiDependents(network, change, state);
  Object.assign(state, { settled: currentSsid, closed: undefined, users: undefined, isHalfway: false });
};
