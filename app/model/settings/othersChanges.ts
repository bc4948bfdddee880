import type { Ssid } from '#/services/device/wireless';

/** The SSIDs of each group as they were when last read, as text. */
const lastRead = new Map<number, Map<Ssid['wlanId'], string>>();

export const rememberSsids = (groupId: number, list: Ssid[]): void => {
  lastRead.set(groupId, new Map(list.map((ssid) => [ssid.wlanId, JSON.stringify(ssid)])));
};

/**
 * For a list that is about to be written. What it adds is not among the SSIDs that were read: a second write would take
 * it for somebody else's.
 */
export const forgetSsids = (groupId: number): void => void lastRead.delete(groupId);

/**
 * The edited list, which replaces the cloud's, with what others have done there since it was read: their new SSIDs stay,
 * those that they removed are gone, and one that was not edited here is as they left it.
 */
export const withOthersChanges = (groupId: number, inCloud: Ssid[], edited: Ssid[]): Ssid[] => {
  const before = lastRead.get(groupId);
  if (!before) return edited;
  const now = new Map(inCloud.map((ssid) => [ssid.wlanId, ssid]));
  const isUntouched = (ssid: Ssid) => before.get(ssid.wlanId) === JSON.stringify(ssid);
  const isKnown = ({ wlanId }: Ssid) => before.has(wlanId) || edited.some((ssid) => ssid.wlanId === wlanId);
  return [
    ...edited.flatMap((ssid) => (isUntouched(ssid) ? (now.get(ssid.wlanId) ?? []) : ssid)),
    ...inCloud.filter((ssid) => !isKnown(ssid)),
  ];
};
