import { useEffect } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cameraKey, readCamerasByTraffic, recogniseCameras } from './cameras';
import { useStopFlag } from './useStopFlag';

/**
 * The cameras that the cloud knows by their traffic. It looks for more as soon as the screen opens, and again when `run` is
 * called; what it has found before can be used meanwhile.
 */
export const useCameraSearch = (network: NetworkRecord) => {
  const read = useRead([...cameraKey(network), 'traffic'], async () => ({
    cameras: await readCamerasByTraffic(network),
  }));
  const stopFlag = useStopFlag();
  const search = useWrite(async () => {
    const began = Date.now();
    await recogniseCameras(network, stopFlag);
    if (stopFlag.stop) return;
    await read.refetch();
    trackEvent(eventRecords.evFindCameraUseTime, { findCameraUseTime: Date.now() - began }, { network });
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => search.run(), []);
  return { read, run: search.run, isBusy: search.isBusy, fault: search.fault };
};

export type CameraSearch = ReturnType<typeof useCameraSearch>;
