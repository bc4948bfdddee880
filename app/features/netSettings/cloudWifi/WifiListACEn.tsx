import { navigate, type ScreenProps } from '#/core/navigation';
import { CloudWifiList } from './CloudWifiList';
import { findController } from './cloudSsids';

/** Of a network that an access controller runs. */
export default function WifiListACEn({ route }: ScreenProps<'WifiListACEn'>) {
  return (
    <CloudWifiList
      network={route.params.network}
      find={findController}
      edit={(edited) => navigate('EditNetInfoACEn', edited)}
    />
  );
}
