import { useEffect } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { SetUpDone } from './SetUpDone';

/** The devices work as they were told. The page that began the change learns of it here. */
export default function SmartSceneSetSuccess({ route: { params } }: ScreenProps<'SmartSceneSetSuccess'>) {
  const { network, fromNimbo, costTime, loadData } = params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => void loadData?.(), []);
  return (
    <SetUpDone
      network={network}
      fromNimbo={fromNimbo}
      staysAtNetwork
      text={I18n.t('sceneSetSuccess.isChanged')}
      note={I18n.t('sceneSetSuccess.tookSeconds', { seconds: Math.max(0, costTime) })}
    />
  );
}
