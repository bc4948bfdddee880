import { useEffect, useRef, useState } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { findPairable, type PairableRouter } from './pairing';

const SEARCH_MS = 60000;
const SEARCH_PAUSE_MS = 5000;

/** Searches for new routers with the home's main router. `isOnWifi`: whether the phone reaches it. */
export const useMeshSearch = (network: NetworkRecord, isOnWifi: () => Promise<boolean>) => {
  const [foundRouters, setFound] = useState<PairableRouter[]>([]);
  const leaving = useRef<StopFlag>({ stop: false });
  const ask = () => findPairable({ host: network.mainDeviceUrl, sid: network.kestroUserToken });

  const [fault, setFault] = useState<string>();
  const search = useWrite(
    async () => {
      setFound([]);
      if (!(await isOnWifi())) return;
      const startedAt = Date.now();
      const stopFlag: StopFlag = { stop: false };
      leaving.current = stopFlag;
      const keep = ({ success, msg, routers }: Awaited<ReturnType<typeof ask>>) => {
        if (!success) throw new Error(msg);
        if (!stopFlag.stop) setFound(routers);
        return routers.length;
      };
      // Only the first read may ask the user for the router's password.
      let count = keep(await readAtMainDevice(network, ask));
      const look = async () => {
        count = keep(await ask());
      };
      await poll(look, () => false, { every: SEARCH_PAUSE_MS, until: startedAt + SEARCH_MS, stopFlag });
      trackEvent(eventRecords.rspMeshFind, { count, useTime: Date.now() - startedAt });
    },
    [],
    undefined,
    { setFault },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, from the beginning
  useEffect(() => {
    search.run();
    return () => {
      leaving.current.stop = true;
    };
  }, []);
  return { found: foundRouters, isSearching: search.isBusy, fault, search: () => search.run() };
};
