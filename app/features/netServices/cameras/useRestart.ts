import { useEffect, useState } from 'react';
import { tell } from '#/components/overlay/tell';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { type CameraInUse, isCameraOnline, restartCamera } from './cameraPort';
import { cameraKey } from './cameras';

const POLL_INTERVAL_MS = 5000;
const MAX_RESTART_MS = 120000;

/**
 * Returns whether a camera is online, and `run`, which restarts it. After a restart, asks the cloud every few seconds
 * until the camera is back, for at most two minutes.
 */
export const useRestart = (camera: CameraInUse) => {
  const { network, source, ipcMac } = camera;
  const [restart, setRestart] = useState<{ startedAt: number; wasSeenOff: boolean }>();
  const [isPolling, setPolling] = useState(false);
  const query = useRead(
    [...cameraKey(network), 'state', source, ipcMac],
    async () => ({ isOnline: await isCameraOnline(camera) }),
    isPolling ? POLL_INTERVAL_MS : undefined,
  );
  const isOnline = query.data?.isOnline ?? camera.isOnline;
  const readAt = Math.max(query.dataUpdatedAt, query.errorUpdatedAt);
  const isBack = !!restart?.wasSeenOff && isOnline;
  const isAwaited = !!restart && !isBack && readAt - restart.startedAt < MAX_RESTART_MS;
  useEffect(() => setPolling(isAwaited), [isAwaited]);
  useEffect(() => {
    if (restart && !restart.wasSeenOff && !isOnline) setRestart({ ...restart, wasSeenOff: true });
  }, [restart, isOnline]);
  // The data of its port has changed, too.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each return
  useEffect(() => {
    if (isBack) void queryClient.invalidateQueries({ queryKey: cameraKey(network) });
  }, [isBack]);

  const { run, isBusy } = useWrite(
    () => restartCamera(camera),
    cameraKey(network),
    (isAnswered) => {
      if (!isAnswered) tell('common.notice', I18n.t('common.notSeenYet'));
      setRestart({ startedAt: Date.now(), wasSeenOff: !isOnline });
    },
  );
  return { isOnline, isAwaited, isBack, isLost: !!restart && !isAwaited && !isOnline, run, isBusy };
};
