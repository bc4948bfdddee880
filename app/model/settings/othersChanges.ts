import type { Ssid } from '#/services/device/wireless';

/** A new SSID has no number until it is read again. */
const keyOf = ({ wlanId, ssidName }: Ssid) => wlanId ?? ssidName;

/** A list as it was read or written, each SSID as text; an empty one where the user has tried to change it. */
type Before = Map<number | string, string>;

/**
 * Each SSID that was read leads to the list in which it was read. It goes along when an editor spreads the SSID into a
 * changed one, and never leaves the phone: JSON has no symbols.
 */
const BEFORE = Symbol('before');

/** The network: its group in the cloud, or on site its `lnid`. */
type Where = number | string | undefined;

/** For a list in which no SSID is left that was read: each network's last one. */
const latest = new Map<Where, Before>();

const beforeOf = (where: Where, edited: Ssid[]): Before | undefined =>
  edited.map((ssid: Ssid & { [BEFORE]?: Before }) => ssid[BEFORE]).find(Boolean) ?? latest.get(where);

const note = (before: Before, list: Ssid[]) => {
  before.clear();
  for (const ssid of list) before.set(keyOf(ssid), JSON.stringify(ssid));
};

/** Gives the list as an editor should get it: its changes are told from those of others by what it was given. */
export const asRead = (where: Where, list: Ssid[]): Ssid[] => {
  const before: Before = new Map();
  note(before, list);
  latest.set(where, before);
  return list.map((ssid) => ({ ...ssid, [BEFORE]: before }));
};

/** The edited list is written: from now on the editor's changes are told from this one. */
export const noteWritten = (where: Where, edited: Ssid[]): void => {
  const before = beforeOf(where, edited) ?? new Map();
  note(before, edited);
  latest.set(where, before);
};

/**
 * The edited list, which is about to replace the present one, with what others have done there since it was read: their new
 * SSIDs stay, those that they removed are gone, and one that was not edited here is as they left it.
 */
export const withOthersChanges = (where: Where, present: Ssid[], edited: Ssid[]): Ssid[] => {
  const before = beforeOf(where, edited);
  if (!before) return edited;
  const isUntouched = (ssid: Ssid) => before.get(keyOf(ssid)) === JSON.stringify(ssid);
  const isRead = ({ wlanId = '' }: Ssid) => before.has(wlanId);
  // The answer to an earlier write may have been lost. What that one added is not somebody else's.
  const added = present.filter((ssid) => !isRead(ssid) && before.has(ssid.ssidName));
  const list = edited.flatMap((ssid) => {
    const now = ssid.wlanId
      ? present.find(({ wlanId }) => wlanId === ssid.wlanId)
      : added.find(({ ssidName }) => ssidName === ssid.ssidName);
    if (isUntouched(ssid)) return now ?? [];
    return now && !ssid.wlanId ? { ...ssid, wlanId: now.wlanId } : ssid;
  });
  const isListed = (ssid: Ssid) => list.some(({ wlanId }) => wlanId === ssid.wlanId);
  const theirs = present.filter((ssid) => !isRead(ssid) && !added.includes(ssid) && !isListed(ssid));
  // Until an answer comes, nobody knows which of the user's changes are there: in another try they hold.
  const untouched = edited.filter(isUntouched).map(keyOf);
  for (const key of [...before.keys(), ...edited.map(keyOf)]) if (!untouched.includes(key)) before.set(key, '');
  return [...list, ...theirs];
};
