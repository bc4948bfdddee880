import { useEffect, useRef } from 'react';
import { store } from '#/core/store/store';
import { initSmartScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Programme = { lnid?: string; fromNimbo?: boolean };

/**
 * The network's page lists which programmes are in use, such as cloud printing from the first printer on. It asks again when
 * that changes on the screen of one. `isInUse`: undefined until it is read.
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
