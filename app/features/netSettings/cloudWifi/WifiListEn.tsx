import { navigate, type ScreenProps } from '#/core/navigation';
import { CloudWifiList } from './CloudWifiList';

/** The Wi-Fis of a network whose access points take their settings from a template. */
export default function WifiListEn({ route }: ScreenProps<'WifiListEn'>) {
  return <CloudWifiList {...route.params} keeper="template" edit={(params) => navigate('EditNetInfoEn', params)} />;
}
