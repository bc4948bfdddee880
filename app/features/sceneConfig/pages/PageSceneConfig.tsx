import type { ScreenProps } from '#/core/navigation';
import { SceneConfigPage } from './SceneConfigPage';

/** Sets up the first scene of a network. */
export default function PageSceneConfig({ route }: ScreenProps<'PageSceneConfig'>) {
  const { sceneSelected = 'office', isFirstEnter = false, ...params } = route.params;
  return <SceneConfigPage {...params} sceneSelected={sceneSelected} isFirstEnter={isFirstEnter} hasScene={false} />;
}
