import type { SceneCardProps } from '#/components/scene/sceneCards';
import { PrinteManage } from './PrinteManage';

/** Cloud printing as a programme of the network. */
export default function CloudPrinte({
  navigation,
  toggleLoadingModal,
  network,
  fromNimbo,
  updateApplyStatus,
}: SceneCardProps) {
  return <PrinteManage {...{ navigation, toggleLoadingModal, network, fromNimbo, updateApplyStatus }} />;
}
