import { useEffect, useRef } from 'react';
import { Button } from '#/components/kit/Button';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { Skeleton } from '#/components/screen/Skeleton';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { cameraKey, readCamerasByRecorder, recogniseCameras } from './cameras';
import { RecorderCard } from './RecorderCard';
import { readRecorders } from './recorders';
import { usePlaces } from './usePlaces';
import { useStopFlag } from './useStopFlag';

/** The recorders of a network with their cameras, as a programme of its scene. */
export default function SceneNvrIpcPage({ network, time }: SceneCardProps) {
  const t = I18n.t;
  const key = cameraKey(network);
  const placeOf = usePlaces(network);
  const query = useRead([...key, 'recorders'], async () => ({ recorders: await readRecorders(network) }));
  const cameras = useRead([...key, 'recorderCameras'], async () => ({
    groups: [...(await readCamerasByRecorder(network))],
  }));

  const shown = useRef(time);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page around it was refreshed
  useEffect(() => {
    if (shown.current && shown.current !== time) void queryClient.invalidateQueries({ queryKey: key });
    shown.current = time;
  }, [time]);

  // The cloud finds the cameras' switches by their traffic. The page doesn't wait for it.
  const stopFlag = useStopFlag();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    recogniseCameras(network, stopFlag)
      .then(() => void (stopFlag.stop || cameras.refetch()))
      .catch(() => {});
  }, []);

  // A list that was read during an earlier visit doesn't count.
  const isEmpty = query.isFetchedAfterMount && !query.error && query.data?.recorders.length === 0;
  useEffect(() => {
    if (isEmpty) closeCheckedScene();
  }, [isEmpty]);

  const add = () => navigate('SmartSceneLoginNVR', { network });
  const groups = new Map(cameras.data?.groups);
  return (
    <Reading query={query} loading={<Skeleton kind="block" />} failure={t('NetInfoDetail.failedGetNVRConfig')}>
      {({ recorders }) => (
        <>
          {cameras.error && recorders.length ? (
            <Notice text={t('ipc.getIpcListFail')} {...recoveryAction(cameras.error, cameras.refetch)} />
          ) : null}
          {recorders.map((recorder) => (
            <RecorderCard
              key={recorder.id}
              network={network}
              recorder={recorder}
              cameras={groups.get(recorder.nvrIp)}
              isKnown={!!cameras.data}
              placeOf={placeOf}
            />
          ))}
          <Button onPress={add}>{t('NetInfoDetail.NVRs')}</Button>
        </>
      )}
    </Reading>
  );
}
