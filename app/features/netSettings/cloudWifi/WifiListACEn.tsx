import { navigate, type ScreenProps } from '#/core/navigation';
import { CloudWifiList } from './CloudWifiList';

/** The Wi-Fis of a network with an access controller. */
export default function WifiListACEn({ route }: ScreenProps<'WifiListACEn'>) {
  return (
    <CloudWifiList
      network={route.params.network}
      keeper="controller"
      edit={(params) => navigate('EditNetInfoACEn', params)}
    />
  );
}
