import { askTwice } from '#/core/changes/ensureSuccess';
import { saying } from '#/core/changes/runStepsAndReport';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { askForScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { followWithPage, hasGuestPages } from './guestPage';
import { changePosterEntries, readPosterEntries } from './posterEntries';
import { replaceMaterials } from './posterMaterials';

// The cloud keeps a Wi-Fi's poster, and the page that guests see first, under the Wi-Fi's number, also once that is deleted. The next
// Wi-Fi with the number would get them.

/** Returns whether the network may have posters: false only if the cloud says that it has none. */
const mayHavePosters = async (network: NetworkRecord) => {
  const scene = await askForScene(network);
  if (!scene.success) return true;
  const program = scene.businessList?.find(({ businessId }) => businessId === sceneProgramKeyList.scanLinkWiFi.key);
  return !!program?.hasConfigured;
};

/** Gives a saved Wi-Fi its poster `from` the number that it had. A new Wi-Fi had none, and gets no poster of a deleted one. */
export const takePosterAlong = async (network: NetworkRecord, wlanId: number, from?: number) => {
  const isAt = (number?: number) => (entry: { wlanId: number | string }) => Number(entry.wlanId) === number;
  try {
    const entries = await askTwice(() => readPosterEntries(network));
    if (!entries.some((entry) => isAt(wlanId)(entry) || isAt(from)(entry))) return;
    // What is at `from` stays: another press finds it there again.
    await replaceMaterials(network, wlanId, entries.some(isAt(from)) ? from : undefined);
    await changePosterEntries(network, (now) => {
      const own = now.find(isAt(from));
      return [...now.filter((entry) => !isAt(wlanId)(entry)), ...(own ? [{ ...own, wlanId }] : [])];
    });
  } catch (error) {
    if (await mayHavePosters(network)) throw saying('EditNetInfo.posterStays', error);
  }
};

type Saved = { wlanId: number; ssidName: string };

/**
 * After a Wi-Fi was saved: its poster and the page that guests see first follow it to another name, and `from` another number. A new
 * Wi-Fi doesn't get those of a deleted one. The number of the guests stays theirs, so that their Wi-Fi is never new.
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
