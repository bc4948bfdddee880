import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { setVlanMode } from '#/model/switch/vlans';
import { errorMessage } from '#/services/device/DeviceError';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { readVlanMode } from './details';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';

/** Sets whether the switch manages its VLANs. Returns whether it has confirmed that: its address may change with it. */
export const changeVlanMode = async (device: SwitchInUse, session: SwitchSession, mode: VlanMode): Promise<boolean> => {
  if (!device.fromNimbo && !(await onNetworkWifi(device.network))) return false;
  const isSure = await setVlanMode(device, mode).catch((error) => void toast.showCenterTips(errorMessage(error), 2000));
  if (isSure === undefined) return false;
  if (device.fromNimbo) await session.run(readVlanMode);
  await session.refresh('', undefined, I18n.t('devDetail.changingSwManageMode'));
  return isSure;
};
