import { accepted, Unanswered } from '#/core/accepted';
import { changeWhole } from '#/core/changeWhole';
import { insist, makeChange } from '#/core/surely';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { readSsids } from '#/model/settings/getWireless';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import type { Ssid } from '#/services/device/wireless';
import { materialTagOf } from './posterCode';
import {
  addSourceRecord,
  deleteCustomizeQr,
  deleteSource,
  getScanSource,
  getScanWifi,
  type MaterialInfo,
  type MaterialType,
  type PosterEntry,
  type ScanSourceMaterial,
  setScanWifi,
  updateRecondConf,
  updateSource,
  uploadQrImg,
} from './qrMaterials';

/** Reads that begin so are renewed when a poster is saved or deleted. */
export const postersKey = ({ lnid }: NetworkRecord) => ['posters', lnid];

export const isOf =
  ({ wlanId }: Pick<Ssid, 'wlanId'>) =>
  (other: { wlanId?: number | string }) =>
    `${other.wlanId}` === `${wlanId}`;

/** The Wi-Fis that have a poster; some may be gone by now. */
const readEntries = async (network: NetworkRecord): Promise<PosterEntry[]> => {
  const { data } = await atCloud(network, () => getScanWifi(network));
  return data ? demandList(data.paramsReq) : [];
};

export const readSsidsAndPosters = async (network: NetworkRecord) => {
  const [ssids, entries] = await Promise.all([readSsids(network), readEntries(network)]);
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

const listed = (entries: PosterEntry[]) =>
  JSON.stringify(entries.map(({ wlanId, confTemplate }) => [`${wlanId}`, confTemplate]));

const isSame = (some: PosterEntry[], others: PosterEntry[]) => listed(some) === listed(others);

/** The cloud takes the whole list at once. */
const changeEntries = (network: NetworkRecord, edit: (entries: PosterEntry[]) => PosterEntry[]) => {
  const read = () => readEntries(network);
  const write = (paramsReq: PosterEntry[]) =>
    changeAtCloud(
      network,
      () => setScanWifi(network, { qrcodeEnable: paramsReq.length > 0, paramsReq }),
      async () => isSame(await read(), paramsReq),
    );
  return changeWhole({ read, write, isSame }, edit);
};

// What the cloud keeps of a poster.

/** Undefined when there is none. Fails when the cloud doesn't tell. */
export const readMaterial = async (
  network: NetworkRecord,
  ssid: Ssid,
  kind: MaterialType,
): Promise<ScanSourceMaterial | undefined> => (await accepted(getScanSource(materialTagOf(network, ssid), kind))).data;

type Texts = Pick<MaterialInfo, 'materialTitle' | 'materialNote'>;

/** What the user changed; null takes the picture away. */
type MaterialChanges = Texts & { picture?: string | null };

const change = async (found: ScanSourceMaterial, info: MaterialInfo, { picture, ...texts }: MaterialChanges) => {
  const { id, materialUrl, materialTitle, materialNote } = found;
  const wanted = { materialTitle, materialNote, ...texts };
  if (wanted.materialTitle !== materialTitle || wanted.materialNote !== materialNote) {
    await insist(() => accepted(updateRecondConf({ ...info, ...wanted, id })));
  }
  if (picture) await insist(() => accepted(updateSource(id, picture)));
  else if (picture === null && materialUrl) await insist(() => accepted(deleteSource(id)));
};

/**
 * Keeps a material. One that is there already, also from an earlier try or an earlier poster, is changed in place. A new one
 * gets all `texts`: a colleague may have deleted what the user has changed.
 */
export const saveMaterial = async (
  network: NetworkRecord,
  ssid: Ssid,
  kind: MaterialType,
  changes: MaterialChanges,
  texts: Texts = {},
): Promise<void> => {
  // Whoever has a material's tag may change it there.
  await demandWriting(network);
  const { picture } = changes;
  const info: MaterialInfo = { materialTag: materialTagOf(network, ssid), materialType: kind, mediaType: 'Picture' };
  const found = await readMaterial(network, ssid, kind);
  if (found) return change(found, info, changes);
  const all = { ...info, ...texts };
  try {
    await accepted(picture ? uploadQrImg(all, picture) : addSourceRecord(all));
  } catch (error) {
    // A colleague was quicker, or the answer was lost.
    const there = await readMaterial(network, ssid, kind).catch(() => {
      throw error instanceof Unanswered ? new Unanswered() : error;
    });
    if (!there) throw error;
    await change(there, info, changes);
  }
};

/** Keeps a poster, and names it among the network's. */
export const savePoster = async (
  network: NetworkRecord,
  ssid: Ssid,
  texts: Required<Texts>,
  changes: MaterialChanges,
) => {
  await saveMaterial(network, ssid, 'qrCode', changes, texts);
  const entry = { confTemplate: texts.materialNote, wlanId: Number(ssid.wlanId) };
  await changeEntries(network, (entries) => {
    const at = entries.findIndex(isOf(ssid));
    return at < 0 ? [...entries, entry] : entries.with(at, { ...entries[at], ...entry });
  });
};

const kinds = ['qrCode', 'conSuccess', 'conFail'] as const;

const forget = async (network: NetworkRecord, ssid: Ssid, kind: MaterialType) => {
  const material = await readMaterial(network, ssid, kind);
  if (!material) return;
  const isGone = async () => !(await readMaterial(network, ssid, kind));
  await makeChange(() => accepted(deleteCustomizeQr(material.id)), isGone);
};

/** Takes a poster away. Its texts and pictures go only after that, so that one that stays is whole. Gives what is left. */
export const deletePoster = async (network: NetworkRecord, ssid: Ssid): Promise<{ warning?: string }> => {
  const ssids = await readSsids(network);
  await changeEntries(network, (entries) => entries.filter((entry) => !isOf(ssid)(entry) && ssids.some(isOf(entry))));
  const ends = await Promise.allSettled(kinds.map((kind) => forget(network, ssid, kind)));
  const failures = ends.flatMap((end) => (end.status === 'rejected' ? [end.reason] : []));
  if (!failures.length) return {};
  const isOpen = failures.some((error) => error instanceof Unanswered);
  return { warning: isOpen ? I18n.t('common.notSeenYet') : I18n.t('scanConnectWifi.deleteSourceFail') };
};
