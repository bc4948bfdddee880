import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { readSsids } from '#/model/settings/getWireless';
import { changePosterEntries, readPosterEntries } from '#/model/settings/posterEntries';
import {
  deleteMaterial,
  type MaterialChanges,
  materialKinds,
  saveMaterial,
  type Texts,
} from '#/model/settings/posterMaterials';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PosterEntry } from '#/services/cloud/posters';
import type { Ssid } from '#/services/device/wireless';

/** Reads whose keys begin with this are renewed when a poster is saved or deleted. */
export const postersKey = ({ lnid }: NetworkRecord) => ['posters', lnid];

/** Returns a function that finds a Wi-Fi, or its poster, in a list. */
export const isForWifi =
  ({ wlanId }: Pick<Ssid, 'wlanId'>) =>
  (other: { wlanId?: number | string }) =>
    `${other.wlanId}` === `${wlanId}`;

export const readSsidsAndPosters = async (network: NetworkRecord) => {
  const [ssids, entries] = await Promise.all([readSsids(network), readPosterEntries(network)]);
  return { ssids, entries };
};

export type PosterRow = Ssid & PosterEntry;

/** Returns the posters whose Wi-Fi still exists. */
export const readPosters = async (network: NetworkRecord): Promise<PosterRow[]> => {
  const { ssids, entries } = await readSsidsAndPosters(network);
  return entries.flatMap((entry) => {
    const ssid = ssids.find(isForWifi(entry));
    return ssid ? { ...ssid, ...entry } : [];
  });
};

/** Returns whether a poster can't let guests in: each client has its own password, or the password can't be read. */
export const isClosed = ({ encryptionMode, ppskEnable, password }: Ssid): boolean =>
  ppskEnable === 'true' || ((encryptionMode || 'open') !== 'open' && !password);

/** Saves a poster's texts and pictures, and adds the poster to the network's list. */
export const savePoster = async (
  network: NetworkRecord,
  ssid: Ssid,
  texts: Required<Texts>,
  changes: MaterialChanges,
) => {
  await saveMaterial(network, ssid, 'qrCode', changes, texts);
  const entry = { confTemplate: texts.materialNote, wlanId: Number(ssid.wlanId) };
  await changePosterEntries(network, (entries) => {
    const index = entries.findIndex(isForWifi(ssid));
    return index < 0 ? [...entries, entry] : entries.with(index, { ...entries[index], ...entry });
  });
};

/**
 * Deletes a Wi-Fi's poster from the list, and only then its texts and pictures: a poster that stays is complete.
 * Returns a warning if some of them are left.
 */
export const deletePoster = async (network: NetworkRecord, ssid: Ssid): Promise<{ warning?: string }> => {
  const ssids = await readSsids(network);
  await changePosterEntries(network, (entries) =>
    entries.filter((entry) => !isForWifi(ssid)(entry) && ssids.some(isForWifi(entry))),
  );
  const deletions = await Promise.allSettled(materialKinds.map((kind) => deleteMaterial(network, ssid, kind)));
  const failures = deletions.flatMap((deletion) => (deletion.status === 'rejected' ? [deletion.reason] : []));
  if (!failures.length) return {};
  const isUnanswered = failures.some((error) => error instanceof Unanswered);
  return { warning: isUnanswered ? I18n.t('common.notSeenYet') : I18n.t('scanConnectWifi.deleteSourceFail') };
};
