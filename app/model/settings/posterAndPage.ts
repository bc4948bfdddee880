import { askTwice } from '#/core/changes/ensureSuccess';
import { withLeftText } from '#/core/changes/runStepsAndReport';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { askForScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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
 * Takes a saved Wi-Fi's poster along `from` the number that it had. Without `from` the Wi-Fi is new, and gets no poster
 * of a deleted one.
 */
export const takePosterAlong = async (network: NetworkRecord, wlanId: number, from?: number) => {
  const isAt = (number?: number) => (entry: { wlanId: number | string }) => Number(entry.wlanId) === number;
  try {
    const entries = await askTwice(() => readPosterEntries(network));
    if (!entries.some((entry) => isAt(wlanId)(entry) || isAt(from)(entry))) return;
    // The poster at `from` stays, so that another press finds it again.
    await replaceMaterials(network, wlanId, entries.some(isAt(from)) ? from : undefined);
    await changePosterEntries(network, (current) => {
      const movedEntry = current.find(isAt(from));
      return [...current.filter((entry) => !isAt(wlanId)(entry)), ...(movedEntry ? [{ ...movedEntry, wlanId }] : [])];
    });
  } catch (error) {
    if (await mayHavePosters(network)) throw withLeftText('EditNetInfo.posterStays', error);
  }
};

type Saved = { wlanId: number; ssidName: string };

/**
 * Keeps the poster and the guests' page with their Wi-Fi after that was saved with a new name, or a new number. `from`:
 * the former number. A new Wi-Fi doesn't get those of a deleted one. The guests' Wi-Fi always has the same number, so
 * it is never new.
 */
export const takePosterAndPageAlong = async (
  network: NetworkRecord,
  { wlanId, ssidName }: Saved,
  isNew: boolean,
  from = wlanId,
): Promise<void> => {
  if (isNew || from !== wlanId) await takePosterAlong(network, wlanId, isNew ? undefined : from);
  if (hasGuestPages(network)) await followWithPage(network, wlanId, ssidName, isNew, from);
};
