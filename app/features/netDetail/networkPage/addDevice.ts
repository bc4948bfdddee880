import { tell } from '#/components/overlay/tell';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { requestPermission } from '#/platform/phone';

/** Reads the code of a new device with the camera. */
export const addDevice = async (network: NetworkRecord) => {
  const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') });
  if (success) navigate('ScanDeviceQrCode', { network });
  else tell('common.notice', msg);
};
