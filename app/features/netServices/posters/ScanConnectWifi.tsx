import type { SceneCardProps } from '#/components/scene/sceneCards';
import { QrCodeManage } from './QrCodeManage';

/** Wi-Fi by QR code as a programme of the network. */
export default function ScanConnectWifi({ navigation, network, fromNimbo }: SceneCardProps) {
  return <QrCodeManage {...{ navigation, network, fromNimbo }} />;
}
