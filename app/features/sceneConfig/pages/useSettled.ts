import { useRef } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { isOpen } from '#/core/navigation';
import { sceneSetUpKey } from '#/model/readKeys';
import { inSceneTurn, waitForDevices } from '#/model/scene/config/waitForDevices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Applies a scene once the devices have applied earlier settings. That may take minutes. Meanwhile the user can edit or leave the
 * page.
 */
export const useSettled = (network: NetworkRecord, page: { key: string }, apply: () => void) => {
  const latest = useRef(apply);
  latest.current = apply;
  return useWrite(
    () => inSceneTurn(network, () => waitForDevices(network, () => isOpen(page.key))),
    sceneSetUpKey(network),
    () => latest.current(),
  );
};
