import type { Ssid } from '#/services/device/wireless';

/** A new SSID has no number until it is read again. */
const keyOf = ({ wlanId, ssidName }: Ssid) => wlanId ?? ssidName;

/** The SSIDs of each group as last read or written, as text; an empty one where the user has tried to change it. */
const known = new Map<number, Map<number | string, string>>();

export const rememberSsids = (groupId: number, list: Ssid[]): void => {
  known.set(groupId, new Map(list.map((ssid) => [keyOf(ssid), JSON.stringify(ssid)])));
};

/**
 * The edited list, which is about to replace the cloud's, with what others have done there since it was read: their new
 * SSIDs stay, those that they removed are gone, and one that was not edited here is as they left it.
 */
export const withOthersChanges = (groupId: number, inCloud: Ssid[], edited: Ssid[]): Ssid[] => {
  const before = known.get(groupId);
  if (!before) return edited;
  const isUntouched = (ssid: Ssid) => before.get(keyOf(ssid)) === JSON.stringify(ssid);
  const isRead = ({ wlanId = '' }: Ssid) => before.has(wlanId);
  // The answer to an earlier write may have been lost. What that one added is not somebody else's.
  const added = inCloud.filter((ssid) => !isRead(ssid) && before.has(ssid.ssidName));
  const list = edited.flatMap((ssid) => {
    const now = ssid.wlanId
      ? inCloud.find(({ wlanId }) => wlanId === ssid.wlanId)
      : added.find(({ ssidName }) => ssidName === ssid.ssidName);
    if (isUntouched(ssid)) return now ?? [];
    return now && !ssid.wlanId ? { ...ssid, wlanId: now.wlanId } : ssid;
  });
  const isListed = (ssid: Ssid) => list.some(({ wlanId }) => wlanId === ssid.wlanId);
  const theirs = inCloud.filter((ssid) => !isRead(ssid) && !added.includes(ssid) && !isListed(ssid));
  // Until an answer comes, nobody knows which of the user's changes are there: in another try they hold.
  const untouched = edited.filter(isUntouched).map(keyOf);
  for (const key of [...before.keys(), ...edited.map(keyOf)]) if (!untouched.includes(key)) before.set(key, '');
  return [...list, ...theirs];
};
