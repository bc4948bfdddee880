import { useRef } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { isOpen } from '#/core/navigation';
import { sceneSetUpKey } from '#/model/readKeys';
import { inSceneTurn, waitForDevices } from '#/model/scene/config/waitForDevices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Waits until the devices have applied earlier settings, and then calls `onReady`. That may take minutes. Meanwhile the
 * user can edit or leave the page.
 */
export const useWaitForDevices = (network: NetworkRecord, page: { key: string }, onReady: () => void) => {
  const latestOnReady = useRef(onReady);
  latestOnReady.current = onReady;
  return useWrite(
    () => inSceneTurn(network, () => waitForDevices(network, () => isOpen(page.key))),
    sceneSetUpKey(network),
    () => latestOnReady.current(),
  );
};
