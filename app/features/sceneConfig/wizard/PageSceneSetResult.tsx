import { useEffect, useRef } from 'react';
import { push as pushScreen, type ScreenProps } from '#/core/navigation';
import { eventRecordType } from '#/core/telemetry/eventRecords';
import { openProject } from '#/features/createNet';
import { endMeasure } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { PushPage } from './push/PushPage';
import { sceneRules } from './push/pushRules';
import { trackPush } from './push/trackPush';
import { usePush } from './push/usePush';

/** Shows how a network's devices apply a new scene. */
export default function PageSceneSetResult({ route }: ScreenProps<'PageSceneSetResult'>) {
  const { network, fromNimbo = true, isFirstEnter = true, allDeviceList = [], opsid = -1 } = route.params;
  const { plan, noneGwConf } = route.params;
  const push = usePush(route.params, sceneRules);
  const track = trackPush({ ...route.params, isFirstEnter });

  const latest = useRef({ track, failed: push.failed, hasEnded: false });
  Object.assign(latest.current, { track, failed: push.failed });
  useEffect(
    () => () => {
      const { track: last, failed, hasEnded } = latest.current;
      if (!hasEnded) last.end(false);
      if (failed.length) last.failed(failed);
    },
    [],
  );

  const finish = () => {
    track.costTime({ isSuccess: true, hasGw: !noneGwConf });
    latest.current.hasEnded = true;
    const opened = { network, fromNimbo, isFirstEnter };
    if (noneGwConf) return () => pushScreen('NoneGwSetSuccess', { ...opened, ...noneGwConf });
    track.end(true);
    if (Number(opsid) > 0) void callInTenant(network, () => endMeasure(`${opsid}`));
    return () => pushScreen('PageSceneSetSuccess', { ...opened, plan, ...eventRecordType.vanloStartNet });
  };

  return (
    <PushPage
      network={network}
      push={push}
      devices={allDeviceList}
      onDone={finish}
      onOpenNetwork={() => openProject(network)}
      onLeave={() => track.costTime({ isSuccess: false })}
      onRetry={() => track.retry(push.commands)}
      onCommandClosed={track.item}
    />
  );
}
