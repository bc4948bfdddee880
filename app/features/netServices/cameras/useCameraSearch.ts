import { useEffect, useState } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cameraKey, readCamerasByTraffic, recogniseCameras } from './cameras';
import { useStopFlag } from './useStopFlag';

/**
 * Returns the cameras that the cloud recognises by their traffic. It searches when the screen opens and when `run` is
 * called; until it is done, `query` holds the cameras that it found before.
 */
export const useCameraSearch = (network: NetworkRecord) => {
  const query = useRead([...cameraKey(network), 'traffic'], async () => ({
    cameras: await readCamerasByTraffic(network),
  }));
  const stopFlag = useStopFlag();
  const [fault, setFault] = useState<string>();
  const search = useWrite(
    async () => {
      const startedAt = Date.now();
      await recogniseCameras(network, stopFlag);
      if (stopFlag.stop) return;
      await query.refetch();
      trackEvent(eventRecords.evFindCameraUseTime, { findCameraUseTime: Date.now() - startedAt }, { network });
    },
    [],
    undefined,
    { setFault },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => search.run(), []);
  return { query, run: search.run, isBusy: search.isBusy, fault };
};

export type CameraSearch = ReturnType<typeof useCameraSearch>;
