import type { ScreenProps } from '#/core/navigation';
import { SceneConfigPage } from './SceneConfigPage';

/** A scene for a network that has none yet. */
export default function PageSceneConfig({ route }: ScreenProps<'PageSceneConfig'>) {
  const { sceneSelected = 'office', isFirstEnter = false, ...params } = route.params;
  return <SceneConfigPage {...params} sceneSelected={sceneSelected} isFirstEnter={isFirstEnter} isSetUp={false} />;
}
