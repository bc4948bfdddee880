import type { EarlierSave } from '#/core/changes/noteIfAnswered';
import { commonDelay } from '#/core/helpers/time';
import { readVlanBusinesses } from '#/model/scene/smart/limits';
import { type DependentsProgress, updateWifiDependents } from '#/model/scene/smart/wifiAlong';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

export type WifiFormState = DependentsProgress &
  EarlierSave & {
    /** The Wi-Fi when the form was opened. Missing for a new one. */
    ssid?: Ssid;
    /** The Wi-Fi before the last write. */
    lastSsid?: Ssid;
    /** The Wi-Fi when its limits, routes and guest rules last matched it. */
    settledSsid?: Ssid;
    /** The limits, routes, guest rules, poster or guests' page may not match the Wi-Fi now. */
    isHalfway?: boolean;
  };

/** Whether a change may be incomplete. */
export const isUnfinished = ({ isHalfway, isUnanswered }: WifiFormState): boolean => !!isHalfway || !!isUnanswered;

export const lastSsidOf = ({ lastSsid, ssid }: WifiFormState): Ssid | undefined => lastSsid ?? ssid;
export const settledSsidOf = ({ settledSsid, ssid }: WifiFormState): Ssid | undefined => settledSsid ?? ssid;

/** On site there may be no Internet, and the VLANs are read from the cloud. */
const VLANS_TIMEOUT_MS = 5000;

export const vlanOf = ({ vlanId }: Partial<Ssid>): string => `${vlanId || 1}`;

/**
 * Notes a Wi-Fi in the form's `state` before it is changed or, without `changes`, deleted: `updateDependents` compares
 * it with the new one. If it leaves its VLAN, also notes what is in each VLAN, and at which addresses: the cloud
 * forgets a VLAN that nobody uses any more.
 */
export const recordBeforeWrite = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  state: WifiFormState,
  currentSsid: Ssid,
  changes?: Partial<Ssid>,
) => {
  state.lastSsid = currentSsid;
  // Until the form's first change, the limits, routes and guest rules match an existing Wi-Fi.
  if (state.ssid) state.settledSsid ??= currentSsid;
  const vlan = vlanOf(currentSsid);
  const nextVlan = changes && vlanOf({ ...currentSsid, ...changes });
  // VLAN 1 is always used: the devices themselves are in it. From another VLAN, an earlier attempt that broke off may
  // have moved the Wi-Fi already.
  const isLeaving = vlan !== '1' && (vlan !== nextVlan || !!state.vlanBusinesses);
  if (!network.nimboGroupId || !isLeaving) return;

  const reading = readVlanBusinesses(network).catch(() => undefined);
  const vlanBusinesses = await (fromNimbo ? reading : Promise.race([reading, commonDelay(VLANS_TIMEOUT_MS)]));
  if (!vlanBusinesses) return;
  // The cloud may have forgotten VLANs that an earlier attempt has noted.
  const subnets = new Map([...(state.vlanBusinesses?.subnets ?? []), ...vlanBusinesses.subnets]);
  state.vlanBusinesses = { ...vlanBusinesses, subnets };
};

/**
 * Whether the limits, routes and guest rules of an SSID match it as it is now. `hasGuests`: whether an SSID is for
 * guests.
 */
export const isSettled = (state: WifiFormState, hasGuests: (ssid: Ssid) => boolean, currentSsid: Ssid): boolean => {
  const settledSsid = settledSsidOf(state);
  if (state.isHalfway || !settledSsid) return false;
  return (
    settledSsid.ssidName === currentSsid.ssidName &&
    vlanOf(settledSsid) === vlanOf(currentSsid) &&
    hasGuests(settledSsid) === hasGuests(currentSsid)
  );
};

/**
 * Adapts the speed limits, routes and guest rules to a Wi-Fi that was changed or, without `currentSsid`, deleted. Then
 * notes in `state` that they match it. If this fails, `state.isHalfway` stays set. `hasGuests`: returns whether a Wi-Fi
 * is for guests.
 */
export const updateDependents = async (
  network: NetworkRecord,
  state: WifiFormState,
  hasGuests: (ssid: Ssid) => boolean,
  currentSsid?: Ssid,
) => {
  const settledSsid = settledSsidOf(state);
  const wifiOf = (ssid?: Ssid) => ssid && { name: ssid.ssidName, vlan: vlanOf(ssid) };
  const change = {
    oldWifi: wifiOf(settledSsid),
    newWifi: wifiOf(currentSsid),
    wereGuests: !!settledSsid && hasGuests(settledSsid),
    isGuests: !!currentSsid && hasGuests(currentSsid),
    wlanId: Number((currentSsid ?? lastSsidOf(state))?.wlanId) || undefined,
  };
  state.isHalfway = true;
  await updateWifiDependents(network, change, state);
  state.settledSsid = currentSsid;
  state.blockedVlans = undefined;
  state.vlanBusinesses = undefined;
  state.isHalfway = false;
};
