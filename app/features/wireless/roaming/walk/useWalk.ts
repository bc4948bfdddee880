import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { keepAwake } from '#/platform/keepAwake';
import { createWalk, type Walk } from './createWalk';

const FIRST_SAMPLES_MS = 1000;

/** Measures as long as the page is open. `isStarting`: there is nothing to show yet. */
export const useWalk = (network: NetworkRecord) => {
  const [walk] = useState(() => createWalk(network));
  const state = useSyncExternalStore(walk.subscribe, walk.get, walk.get);
  const [isStarting, setStarting] = useState(true);
  useEffect(() => {
    walk.start();
    const timer = setTimeout(setStarting, FIRST_SAMPLES_MS, false);
    return () => {
      clearTimeout(timer);
      walk.close();
    };
  }, [walk]);
  useEffect(keepAwake, []);
  return { walk, state, isStarting };
};

/**
 * Returns a function that scans for access points and adds them to the latest change of the walk. `onEnd` is told whether the
 * phone has heard any. `presses`: how often the user has asked for a scan.
 */
export const useExtraScan = (walk: Walk, onEnd: (isGood: boolean) => void) => {
  const [isScanning, setScanning] = useState(false);
  const [presses, setPresses] = useState(0);
  const isWaiting = useRef(false);
  const scan = async () => {
    setScanning(true);
    setPresses((count) => count + 1);
    // The previous scan may still be waiting for the first change.
    if (isWaiting.current) return;
    trackEvent(eventRecords.evRecodeToRoamingAdd);
    isWaiting.current = true;
    const isGood = await walk.addScan();
    isWaiting.current = false;
    setScanning(false);
    onEnd(isGood);
  };
  return { scan, isScanning, presses };
};
