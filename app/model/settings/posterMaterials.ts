import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { makeChange, retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addSourceRecord,
  deleteCustomizeQr,
  deleteSource,
  getScanSource,
  type MaterialInfo,
  type MaterialType,
  type ScanSourceMaterial,
  updateRecondConf,
  updateSource,
  uploadQrImg,
} from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';

// The texts and pictures that the cloud keeps of a poster.

type SsidNumber = Pick<Ssid, 'wlanId'>;

/** Returns the tag under which the cloud keeps a poster and its pages. */
export const materialTagOf = ({ nimboGroupId }: Pick<NetworkRecord, 'nimboGroupId'>, { wlanId }: SsidNumber) =>
  `${nimboGroupId}_${wlanId}`;

/** Returns undefined if there is none. Throws if the cloud doesn't tell. */
export const readMaterial = async (
  network: NetworkRecord,
  ssid: SsidNumber,
  kind: MaterialType,
): Promise<ScanSourceMaterial | undefined> =>
  (await ensureSuccess(getScanSource(materialTagOf(network, ssid), kind))).data;

export type Texts = Pick<MaterialInfo, 'materialTitle' | 'materialNote'>;

/** What the user changed; null takes the picture away. */
export type MaterialChanges = Texts & { picture?: string | null };

const changeMaterial = async (
  material: ScanSourceMaterial,
  info: MaterialInfo,
  { picture, ...texts }: MaterialChanges,
) => {
  const { id, materialUrl, materialTitle, materialNote } = material;
  const newTexts = { materialTitle, materialNote, ...texts };
  if (newTexts.materialTitle !== materialTitle || newTexts.materialNote !== materialNote) {
    await retryUntilAnswered(() => ensureSuccess(updateRecondConf({ ...info, ...newTexts, id })));
  }
  if (picture) await retryUntilAnswered(() => ensureSuccess(updateSource(id, picture)));
  else if (picture === null && materialUrl) await retryUntilAnswered(() => ensureSuccess(deleteSource(id)));
};

/**
 * Saves in the cloud what the user has changed in the texts and picture of a Wi-Fi's poster, or of one of its pages
 * (`kind`). If the cloud has none, adds them with all `texts`, also those that he hasn't changed: another user may have
 * deleted them meanwhile.
 */
export const saveMaterial = async (
  network: NetworkRecord,
  ssid: SsidNumber,
  kind: MaterialType,
  changes: MaterialChanges,
  texts: Texts = {},
): Promise<void> => {
  // The cloud doesn't check who changes a material.
  await demandWriting(network);
  const { picture } = changes;
  const info: MaterialInfo = { materialTag: materialTagOf(network, ssid), materialType: kind, mediaType: 'Picture' };
  const existingMaterial = await readMaterial(network, ssid, kind);
  if (existingMaterial) return changeMaterial(existingMaterial, info, changes);
  const newMaterial: MaterialInfo = { ...info, ...texts };
  try {
    await ensureSuccess(picture ? uploadQrImg(newMaterial, picture) : addSourceRecord(newMaterial));
  } catch (error) {
    // A colleague was quicker, or the answer was lost.
    const addedMaterial = await readMaterial(network, ssid, kind).catch(() => {
      // The usual text of `Unanswered` says that nobody knows whether this was saved.
      throw error instanceof Unanswered ? new Unanswered() : error;
    });
    if (!addedMaterial) throw error;
    await changeMaterial(addedMaterial, info, changes);
  }
};

export const materialKinds = ['qrCode', 'conSuccess', 'conFail'] as const;

export const deleteMaterial = async (network: NetworkRecord, ssid: SsidNumber, kind: MaterialType) => {
  const material = await readMaterial(network, ssid, kind);
  if (!material) return;
  const isGone = async () => !(await readMaterial(network, ssid, kind));
  await makeChange(() => ensureSuccess(deleteCustomizeQr(material.id)), isGone);
};

/**
 * Copies the texts and pictures of the poster at one number to another. Without `oldWlanId`, deletes those at
 * `newWlanId`.
 */
export const replaceMaterials = async (network: NetworkRecord, newWlanId: number, oldWlanId?: number) => {
  for (const kind of materialKinds) {
    const movedMaterial =
      oldWlanId === undefined ? undefined : await readMaterial(network, { wlanId: oldWlanId }, kind);
    if (movedMaterial) {
      const { materialTitle, materialNote, materialUrl } = movedMaterial;
      const texts = { materialTitle, materialNote };
      await saveMaterial(network, { wlanId: newWlanId }, kind, { ...texts, picture: materialUrl ?? null }, texts);
    } else await deleteMaterial(network, { wlanId: newWlanId }, kind);
  }
};
