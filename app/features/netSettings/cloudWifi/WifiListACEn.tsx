import { navigate, type ScreenProps } from '#/core/navigation';
import { CloudWifiList } from './CloudWifiList';

/** Of a network that an access controller runs. */
export default function WifiListACEn({ route }: ScreenProps<'WifiListACEn'>) {
  return (
    <CloudWifiList
      network={route.params.network}
      keeper="controller"
      edit={(edited) => navigate('EditNetInfoACEn', edited)}
    />
  );
}
