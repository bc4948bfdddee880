import { askTwice } from '#/core/changes/ensureSuccess';
import { withLeftText } from '#/core/changes/runStepsAndReport';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { askForScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PosterEntry } from '#/services/cloud/posters';
import { followWithPage, hasGuestPages } from './guestPage';
import { changePosterEntries, readPosterEntries } from './posterEntries';
import { replaceMaterials } from './posterMaterials';

// The cloud keeps a Wi-Fi's poster and guests' page under the Wi-Fi's number, even after that is deleted. The next
// Wi-Fi with the number would get them.

/** Returns whether the network may have posters: false only if the cloud says that it has none. */
const mayHavePosters = async (network: NetworkRecord) => {
  const scene = await askForScene(network);
  if (!scene.success) return true;
  const program = scene.businessList?.find(({ businessId }) => businessId === sceneProgramKeyList.scanLinkWiFi.key);
  return !!program?.hasConfigured;
};

/**
 * Gives a Wi-Fi the poster (with a QR code by which guests join) that it had under its old number, `oldWlanId`. Without
 * `oldWlanId` the Wi-Fi is new: then deletes the poster that a deleted Wi-Fi with the same number has left.
 */
export const takePosterAlong = async (network: NetworkRecord, wlanId: number, oldWlanId?: number) => {
  const entryOf = (entries: PosterEntry[], number?: number) => entries.find((entry) => Number(entry.wlanId) === number);
  let hasPosters = false;
  try {
    const entries = await askTwice(() => readPosterEntries(network));
    hasPosters = entries.length > 0;
    const hasPoster = !!entryOf(entries, oldWlanId);
    if (!hasPoster && !entryOf(entries, wlanId)) return;
    // The poster at the old number stays, so that another press finds it again.
    await replaceMaterials(network, wlanId, hasPoster ? oldWlanId : undefined);
    await changePosterEntries(network, (currentEntries) => {
      const movedEntry = entryOf(currentEntries, oldWlanId);
      const otherEntries = currentEntries.filter((entry) => Number(entry.wlanId) !== wlanId);
      return movedEntry ? [...otherEntries, { ...movedEntry, wlanId }] : otherEntries;
    });
  } catch (error) {
    // In a network without posters, nothing was left to do.
    if (hasPosters || (await mayHavePosters(network))) throw withLeftText('EditNetInfo.posterStays', error);
  }
};

type SavedSsid = { wlanId: number; ssidName: string };

/**
 * Keeps the poster and the guests' page with their Wi-Fi after that was saved with a new name, or a new number
 * (`oldWlanId`: the one that it had). A new Wi-Fi doesn't get those of a deleted one. The guests' Wi-Fi always has the
 * same number, so it is never new.
 */
export const takePosterAndPageAlong = async (
  network: NetworkRecord,
  { wlanId, ssidName }: SavedSsid,
  isNew: boolean,
  oldWlanId = wlanId,
): Promise<void> => {
  if (isNew || oldWlanId !== wlanId) await takePosterAlong(network, wlanId, isNew ? undefined : oldWlanId);
  if (hasGuestPages(network)) await followWithPage(network, wlanId, ssidName, isNew, oldWlanId);
};
