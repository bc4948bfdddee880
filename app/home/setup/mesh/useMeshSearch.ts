import { useEffect, useRef, useState } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { findPairable, type PairableRouter } from './pairing';

const SEARCH_MS = 60000;
const SEARCH_PAUSE_MS = 5000;

/**
 * Lets the home's main router search for new routers for a minute, at once and whenever `search` is called. `isOnWifi`:
 * whether the phone reaches the main router.
 */
export const useMeshSearch = (network: NetworkRecord, isOnWifi: () => Promise<boolean>) => {
  const [foundRouters, setFoundRouters] = useState<PairableRouter[]>([]);
  const leaving = useRef<StopFlag>({ stop: false });
  const readRouters = () => findPairable({ host: network.mainDeviceUrl, sid: network.kestroUserToken });

  const [fault, setFault] = useState<string>();
  /**
   * Shows the new routers that the main router finds. Reads them every few seconds, for a minute or until the user
   * leaves.
   */
  const search = useWrite(
    async () => {
      setFoundRouters([]);
      if (!(await isOnWifi())) return;
      const startedAt = Date.now();
      const stopFlag: StopFlag = { stop: false };
      leaving.current = stopFlag;
      const isInFront = rememberScreen();
      let count = 0;
      /** Ignores answers while another page is in front: there a router may be joining, which interrupts the Wi-Fi. */
      const showRouters = ({ success, msg, routers }: Awaited<ReturnType<typeof readRouters>>) => {
        if (!isInFront()) return;
        if (!success) throw new Error(msg);
        setFoundRouters(routers);
        count = routers.length;
      };
      // Only the first read may ask the user for the router's password.
      showRouters(await readAtMainDevice(network, readRouters));
      const readAgain = async () => showRouters(await readRouters());
      await poll(readAgain, () => false, { every: SEARCH_PAUSE_MS, until: startedAt + SEARCH_MS, stopFlag });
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
  return { foundRouters, isSearching: search.isBusy, fault, search: () => search.run() };
};
