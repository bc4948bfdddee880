import { navigate, type ScreenProps } from '#/core/navigation';
import { allSceneList } from '#/model/scene/sceneTables';
import { CreationPage, type CreationWay } from './CreationPage';

const way: CreationWay = { usualScene: allSceneList[2], hasAlias: true, hasTags: true };

/** Creates a project, for installers outside China. */
export default function CreateNet3({ route }: ScreenProps<'CreateNet3'>) {
  return (
    <CreationPage
      foundDevices={route.params}
      way={way}
      onCreated={(created) => navigate('CreateNetSuccess3', created)}
    />
  );
}
