import { useEffect, useRef } from 'react';
import { Button } from '#/components/kit/Button';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Skeleton } from '#/components/screen/Skeleton';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { mayWrite } from '#/model/share/isShared';
import { cameraKey, readCamerasByRecorder, recogniseCameras } from './cameras';
import { RecorderCard } from './RecorderCard';
import { readRecorders } from './recorders';
import { usePlaces } from './usePlaces';
import { useStopFlag } from './useStopFlag';

/**
 * Lists a network's video recorders with their cameras, on the tab for cameras of the network's page. If no recorder
 * is left, marks the tab as no longer in use.
 */
export default function SceneNvrIpcPage({ network, time }: SceneCardProps) {
  const t = I18n.t;
  const key = cameraKey(network);
  const placeOf = usePlaces(network);
  const recordersQuery = useRead([...key, 'recorders'], async () => ({ recorders: await readRecorders(network) }));
  const camerasQuery = useRead([...key, 'recorderCameras'], async () => ({
    groups: [...(await readCamerasByRecorder(network))],
  }));

  const shownTime = useRef(time);
  // `time` changes when the user refreshes the page around this one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change counts
  useEffect(() => {
    if (shownTime.current && shownTime.current !== time) void queryClient.invalidateQueries({ queryKey: key });
    shownTime.current = time;
  }, [time]);

  // The cloud finds the cameras' switches by their traffic. The page doesn't wait for it.
  const stopFlag = useStopFlag();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    recogniseCameras(network, stopFlag)
      .then(() => void (stopFlag.stop || camerasQuery.refetch()))
      .catch(() => {});
  }, []);

  // A list that was read during an earlier visit doesn't count.
  const isEmpty =
    recordersQuery.isFetchedAfterMount && !recordersQuery.error && recordersQuery.data?.recorders.length === 0;
  useEffect(() => {
    if (isEmpty) closeCheckedScene();
  }, [isEmpty]);

  const addRecorder = () => navigate('SmartSceneLoginNVR', { network });
  const camerasByAddress = new Map(camerasQuery.data?.groups);
  return (
    <Reading query={recordersQuery} loading={<Skeleton kind="block" />} failure={t('NetInfoDetail.failedGetNVRConfig')}>
      {({ recorders }) => (
        <>
          {camerasQuery.error && recorders.length ? (
            <LateNotice text={t('ipc.getIpcListFail')} {...recoveryAction(camerasQuery.error, camerasQuery.refetch)} />
          ) : null}
          {recorders.map((recorder) => (
            <RecorderCard
              key={recorder.id}
              network={network}
              recorder={recorder}
              cameras={camerasByAddress.get(recorder.nvrIp)}
              isConnectionKnown={!!camerasQuery.data}
              placeOf={placeOf}
            />
          ))}
          {mayWrite(network) === false ? null : <Button onPress={addRecorder}>{t('NetInfoDetail.NVRs')}</Button>}
        </>
      )}
    </Reading>
  );
}
