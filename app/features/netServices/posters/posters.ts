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

/** Reads that begin so are renewed when a poster is saved or deleted. */
export const postersKey = ({ lnid }: NetworkRecord) => ['posters', lnid];

export const isOf =
  ({ wlanId }: Pick<Ssid, 'wlanId'>) =>
  (other: { wlanId?: number | string }) =>
    `${other.wlanId}` === `${wlanId}`;

export const readSsidsAndPosters = async (network: NetworkRecord) => {
  const [ssids, entries] = await Promise.all([readSsids(network), readPosterEntries(network)]);
  return { ssids, entries };
};

export type PosterRow = Ssid & PosterEntry;

/** The posters of Wi-Fis that are there. */
export const readPosters = async (network: NetworkRecord): Promise<PosterRow[]> => {
  const { ssids, entries } = await readSsidsAndPosters(network);
  return entries.flatMap((entry) => {
    const ssid = ssids.find(isOf(entry));
    return ssid ? { ...ssid, ...entry } : [];
  });
};

/** Guests can't join with what a poster tells: everybody has a password of his own, or it can't be read. */
export const isClosed = ({ encryptionMode, ppskEnable, password }: Ssid): boolean =>
  ppskEnable === 'true' || ((encryptionMode || 'open') !== 'open' && !password);

/** Keeps a poster, and names it among the network's. */
export const savePoster = async (
  network: NetworkRecord,
  ssid: Ssid,
  texts: Required<Texts>,
  changes: MaterialChanges,
) => {
  await saveMaterial(network, ssid, 'qrCode', changes, texts);
  const entry = { confTemplate: texts.materialNote, wlanId: Number(ssid.wlanId) };
  await changePosterEntries(network, (entries) => {
    const at = entries.findIndex(isOf(ssid));
    return at < 0 ? [...entries, entry] : entries.with(at, { ...entries[at], ...entry });
  });
};

/** Takes a poster away. Its texts and pictures go only after that, so that one that stays is whole. Gives what is left. */
export const deletePoster = async (network: NetworkRecord, ssid: Ssid): Promise<{ warning?: string }> => {
  const ssids = await readSsids(network);
  await changePosterEntries(network, (entries) =>
    entries.filter((entry) => !isOf(ssid)(entry) && ssids.some(isOf(entry))),
  );
  const ends = await Promise.allSettled(materialKinds.map((kind) => deleteMaterial(network, ssid, kind)));
  const failures = ends.flatMap((end) => (end.status === 'rejected' ? [end.reason] : []));
  if (!failures.length) return {};
  const isOpen = failures.some((error) => error instanceof Unanswered);
  return { warning: isOpen ? I18n.t('common.notSeenYet') : I18n.t('scanConnectWifi.deleteSourceFail') };
};
