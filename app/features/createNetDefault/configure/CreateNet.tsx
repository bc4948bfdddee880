import { navigate, type ScreenProps } from '#/core/navigation';
import { CreationPage } from '#/features/createNet';

/** Asks for the name and Internet lines of a new project, and creates it. */
export default function CreateNet({ route }: ScreenProps<'CreateNet' | 'CreateNetTunnel'>) {
  const mainDeviceUrl = 'mainDeviceUrl' in route.params ? route.params.mainDeviceUrl : undefined;
  return (
    <CreationPage
      foundDevices={route.params}
      way={{ hasStepButtons: true }}
      mainDeviceUrl={mainDeviceUrl}
      onCreated={(created) =>
        mainDeviceUrl
          ? navigate('CreateNetSuccessTunnel', { ...created, mainDeviceUrl })
          : navigate('CreateNetSuccess', created)
      }
    />
  );
}
