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

/** What the cloud keeps, with its picture as it is now: another one lies at the same address. */
export const readStored = async ({ network, selectWifi }: Of, kind: MaterialType): Promise<Stored> => {
  const material = await readMaterial(network, selectWifi, kind);
  const { materialUrl } = material ?? {};
  return { material, picture: materialUrl ? { path: `${materialUrl}?t=${Date.now()}` } : undefined };
};

/**
 * What an editor begins with. `isEdit`: the cloud may keep something. What is read later, after a save, changes nothing that
 * the user sees in the form.
 */
export const useMaterial = (of: Of, kind: MaterialType, isEdit: boolean) => {
  const [opened] = useState(() => Date.now());
  return useRead([...postersKey(of.network), `${of.selectWifi.wlanId}`, kind, opened], async () =>
    isEdit ? readStored(of, kind) : ({} as Stored),
  );
};
