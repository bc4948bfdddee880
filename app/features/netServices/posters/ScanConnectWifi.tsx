import type { SceneCardProps } from '#/components/scene/sceneCards';
import { QrCodeManage } from './QrCodeManage';

/** Wi-Fi by QR code as a programme of the network. */
export default function ScanConnectWifi(props: SceneCardProps) {
  return <QrCodeManage {...props} />;
}
