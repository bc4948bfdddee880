import type { ScreenProps } from '#/core/navigation';
import { SceneConfigPage } from './SceneConfigPage';

/** Changes the scene that a network has. */
export default function PageSceneConfig2({ route }: ScreenProps<'PageSceneConfig2'>) {
  return <SceneConfigPage {...route.params} isFirstEnter={false} hasScene />;
}
