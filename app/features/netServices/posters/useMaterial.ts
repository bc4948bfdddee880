import { useState } from 'react';
import { useRead } from '#/core/useRead';
import { readMaterial } from '#/model/settings/posterMaterials';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { MaterialType, ScanSourceMaterial } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';
import type { PosterPicture } from './Poster';
import { postersKey } from './posters';

type PosterTarget = { network: NetworkRecord; selectWifi: Ssid };

type StoredMaterial = { material?: ScanSourceMaterial; picture?: PosterPicture };

/**
 * Reads the stored content. A new picture has the old address: the time in it keeps the old picture from being shown.
 */
export const readStored = async (
  { network, selectWifi }: PosterTarget,
  kind: MaterialType,
): Promise<StoredMaterial> => {
  const material = await readMaterial(network, selectWifi, kind);
  const { materialUrl } = material ?? {};
  return { material, picture: materialUrl ? { path: `${materialUrl}?t=${Date.now()}` } : undefined };
};

/** Reads what a form starts with, anew for each opening. `isEdit`: the cloud may have something. */
export const useMaterial = (target: PosterTarget, kind: MaterialType, isEdit: boolean) => {
  const [openedAt] = useState(() => Date.now());
  return useRead([...postersKey(target.network), `${target.selectWifi.wlanId}`, kind, openedAt], async () =>
    isEdit ? readStored(target, kind) : ({} as StoredMaterial),
  );
};
