import { useState } from 'react';
import { useRead } from '#/core/useRead';
import { readMaterial } from '#/model/settings/posterMaterials';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { MaterialType, ScanSourceMaterial } from '#/services/cloud/qrMaterials';
import type { Ssid } from '#/services/device/wireless';
import type { PosterPicture } from './Poster';
import { postersKey } from './posters';

type Of = { network: NetworkRecord; selectWifi: Ssid };

type Stored = { material?: ScanSourceMaterial; picture?: PosterPicture };

/** Reads the stored content. A new picture has the old address: the time in it keeps the old picture from being shown. */
export const readStored = async ({ network, selectWifi }: Of, kind: MaterialType): Promise<Stored> => {
  const material = await readMaterial(network, selectWifi, kind);
  const { materialUrl } = material ?? {};
  return { material, picture: materialUrl ? { path: `${materialUrl}?t=${Date.now()}` } : undefined };
};

/** Reads what a form starts with, anew for each opening. `isEdit`: the cloud may have something. */
export const useMaterial = (of: Of, kind: MaterialType, isEdit: boolean) => {
  const [opened] = useState(() => Date.now());
  return useRead([...postersKey(of.network), `${of.selectWifi.wlanId}`, kind, opened], async () =>
    isEdit ? readStored(of, kind) : ({} as Stored),
  );
};
