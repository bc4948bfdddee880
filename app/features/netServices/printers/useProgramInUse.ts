import { useEffect, useRef } from 'react';
import { store } from '#/core/store/store';
import { initSmartScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Programme = { lnid?: string; fromNimbo?: boolean };

/** The network's page lists cloud printing as in use from the first printer on: it is told of that and of the last one. */
export const useProgramInUse = (network: NetworkRecord, hasPrinters?: boolean) => {
  const before = useRef(hasPrinters);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change counts
  useEffect(() => {
    if (hasPrinters === undefined) return;
    const hasChanged = before.current !== undefined && before.current !== hasPrinters;
    before.current = hasPrinters;
    const [first] = store.getState().internet.smartSceneArray as Programme[];
    if (hasChanged && first?.lnid === network.lnid) void initSmartScene(network, !!first.fromNimbo);
  }, [hasPrinters]);
};
