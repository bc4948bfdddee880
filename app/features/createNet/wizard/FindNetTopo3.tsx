import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { DiscoveryPage } from './DiscoveryPage';

/** Finds the new devices behind the Wi-Fi that the phone has joined. */
export default function FindNetTopo3({ route }: ScreenProps<'FindNetTopo3'>) {
  const title = I18n.t('createNet3.devicesTitle');
  return <DiscoveryPage route={route} title={title} onBegin={(devices) => navigate('CreateNet3', devices)} />;
}
