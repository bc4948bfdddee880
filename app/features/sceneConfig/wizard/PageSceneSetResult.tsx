import { useEffect, useRef } from 'react';
import { push as pushScreen, type ScreenProps } from '#/core/navigation';
import { eventRecordType } from '#/core/telemetry/eventRecords';
import { openProject } from '#/features/createNet';
import { endMeasure, NO_RUN } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { PushPage } from './push/PushPage';
import { sceneRules } from './push/pushRules';
import { trackPush } from './push/trackPush';
import { usePush } from './push/usePush';

/**
 * Shows how the devices apply the settings that the user has made for a whole network. Opens the wizard's last page
 * once all have done so. Records the steps for the usage statistics.
 */
export default function PageSceneSetResult({ route }: ScreenProps<'PageSceneSetResult'>) {
  const { network, fromNimbo = true, isFirstEnter = true, allDeviceList = [], opsid = NO_RUN } = route.params;
  const { plan, noneGwConf } = route.params;
  const push = usePush(route.params, sceneRules);
  const track = trackPush({ ...route.params, isFirstEnter });

  const latest = useRef({ track, failedCommands: push.failedCommands, hasEnded: false });
  Object.assign(latest.current, { track, failedCommands: push.failedCommands });
  // Runs when the page closes.
  useEffect(
    () => () => {
      const { track: latestTrack, failedCommands, hasEnded } = latest.current;
      if (!hasEnded) latestTrack.end(false);
      if (failedCommands.length) latestTrack.failed(failedCommands);
    },
    [],
  );

  /** Records the success, and returns a function that opens the wizard's last page. */
  const finish = () => {
    track.costTime({ isSuccess: true, hasGw: !noneGwConf });
    latest.current.hasEnded = true;
    const params = { network, fromNimbo, isFirstEnter };
    if (noneGwConf) return () => pushScreen('NoneGwSetSuccess', { ...params, ...noneGwConf });
    track.end(true);
    // The cloud measures how a new network is set up.
    if (Number(opsid) > 0) void callInTenant(network, () => endMeasure(`${opsid}`));
    return () => pushScreen('PageSceneSetSuccess', { ...params, plan, ...eventRecordType.vanloStartNet });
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
