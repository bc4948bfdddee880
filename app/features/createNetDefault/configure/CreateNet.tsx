import { navigate, type ScreenProps } from '#/core/navigation';
import { CreationPage } from '#/features/createNet';

/**
 * Asks for the name and Internet lines of a new project, and creates it. `mainDeviceUrl` is set if the phone isn't on
 * site: it then reaches the devices through a tunnel, and so does the next page.
 */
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
