import { navigate, type ScreenProps } from '#/core/navigation';
import { CreationPage } from '#/features/createNet';

/** Names the new project, says how it goes online, and creates it. */
export default function CreateNet({ route }: ScreenProps<'CreateNet' | 'CreateNetTunnel'>) {
  const mainDeviceUrl = 'mainDeviceUrl' in route.params ? route.params.mainDeviceUrl : undefined;
  return (
    <CreationPage
      found={route.params}
      mainDeviceUrl={mainDeviceUrl}
      onCreated={(created) =>
        mainDeviceUrl
          ? navigate('CreateNetSuccessTunnel', { ...created, mainDeviceUrl })
          : navigate('CreateNetSuccess', created)
      }
    />
  );
}
