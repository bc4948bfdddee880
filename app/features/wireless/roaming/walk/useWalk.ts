import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { keepAwake } from '#/platform/keepAwake';
import { createWalk, type Walk } from './createWalk';

const FIRST_SAMPLES_MS = 1000;

/**
 * Measures the Wi-Fi as long as the page is open, while the user walks through a building with his phone. Returns the
 * `walk` with its functions, and its `state`: the measurements so far. `isStarting`: during the first second there is
 * nothing to show yet.
 */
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
 * Returns `scan`, which lists the access points around the phone, and adds the list to the record of the phone's latest
 * change from one access point to another. If there was none yet, waits for the first. Until the scan has ended,
 * further presses start no other, but are counted (`presses`): with each, the page shows the progress anew.
 */
export const useExtraScan = (walk: Walk, onEnd: (hasFoundPoints: boolean) => void) => {
  const [isScanning, setScanning] = useState(false);
  const [presses, setPresses] = useState(0);
  const isRunning = useRef(false);
  const scan = async () => {
    setScanning(true);
    setPresses((count) => count + 1);
    if (isRunning.current) return;
    trackEvent(eventRecords.evRecodeToRoamingAdd);
    isRunning.current = true;
    const hasFoundPoints = await walk.addScan();
    isRunning.current = false;
    setScanning(false);
    onEnd(hasFoundPoints);
  };
  return { scan, isScanning, presses };
};
