import { Row } from '#/components/screen/Row';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Camera } from './cameras';
import type { PlaceText } from './usePlaces';

type Props = { network: NetworkRecord; camera: Camera; placeOf: PlaceText };

export const CameraState = ({ isOnline }: Pick<Camera, 'isOnline'>) => (
  <StatusBadge text={I18n.t(isOnline ? 'common.online' : 'common.offline')} tone={isOnline ? 'success' : 'danger'} />
);

/**
 * Shows a camera in a list, with its switch port and whether it is online. A press opens the camera's page, or says
 * why it can't if the cloud doesn't know its switch or its MAC address.
 */
export function CameraRow({ network, camera, placeOf }: Props) {
  const { source, mac, name, sn, isOnline } = camera;
  const hasPage = !!mac && !!sn;
  const open = () => {
    if (!hasPage) return toast.showCenterTips(I18n.t(mac ? 'ipc.showIpcDetailFailTip2' : 'ipc.showIpcDetailFailTip1'));
    const { port, portId } = camera;
    navigate('IpcDetail', { network, ipcName: name, ipcMac: mac, source, isOnline, sn, port, portId });
  };
  return (
    <Row
      icon="cameraNew"
      iconColor={isOnline ? Colors.text2 : Colors.danger5}
      title={name || I18n.t('ipc.unnamed')}
      note={hasPage ? placeOf(camera) : undefined}
      right={<CameraState isOnline={isOnline} />}
      onPress={open}
      arrow={hasPage}
    />
  );
}
