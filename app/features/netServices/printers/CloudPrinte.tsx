import type { SceneCardProps } from '#/components/scene/sceneCards';
import { PrinteManage } from './PrinteManage';

/** Cloud printing as a programme of the network. */
export default function CloudPrinte(props: SceneCardProps) {
  return <PrinteManage {...props} />;
}
