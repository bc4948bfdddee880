import { useEffect, useRef } from 'react';
import { store } from '#/core/store/store';
import { initSmartScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Programme = { lnid?: string; fromNimbo?: boolean };

/**
 * Renews the network page's list of programmes when `isInUse` changes. Cloud printing, for example, is in use from the
 * first printer on. `isInUse`: undefined until it is read.
 */
export const useProgramInUse = (network: NetworkRecord, isInUse?: boolean) => {
  const before = useRef(isInUse);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change counts
  useEffect(() => {
    if (isInUse === undefined) return;
    const hasChanged = before.current !== undefined && before.current !== isInUse;
    before.current = isInUse;
    const [first] = store.getState().internet.smartSceneArray as Programme[];
    if (hasChanged && first?.lnid === network.lnid) void initSmartScene(network, !!first.fromNimbo);
  }, [isInUse]);
};
