import { useEffect } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { SetUpDone } from './SetUpDone';

/**
 * Says that the online devices have applied a change, and how long that took or how many devices are offline. Reloads
 * the page that has started the change.
 */
export default function SmartSceneSetSuccess({ route: { params } }: ScreenProps<'SmartSceneSetSuccess'>) {
  const { network, fromNimbo, costTime, offline, loadData } = params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => void loadData?.(), []);
  return (
    <SetUpDone
      network={network}
      fromNimbo={fromNimbo}
      staysAtNetwork
      text={I18n.t(offline ? 'common.saveConfigOk' : 'sceneSetSuccess.isChanged')}
      note={
        offline
          ? I18n.t('sceneSetSuccess.areOffline', { count: offline })
          : I18n.t('sceneSetSuccess.tookSeconds', { seconds: Math.max(0, costTime) })
      }
    />
  );
}
