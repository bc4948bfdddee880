import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { setVlanMode } from '#/components/switch/switchVlans';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { switchCodes } from '#/services/switch/SwitchPort';
import { readVlanMode } from './details';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';

/** Has the switch manage its VLANs, or not. Whether it has said so: over the change it may move to another address. */
export const changeVlanMode = async (device: SwitchInUse, session: SwitchSession, mode: VlanMode): Promise<boolean> => {
  if (!device.fromNimbo && !(await onNetworkWifi(device.network))) return false;
  const { code, msg = '' } = await setVlanMode(device, mode);
  const hasMoved = !device.fromNimbo && code === switchCodes.unreachable;
  if (code !== 0 && !hasMoved) {
    toast.showCenterTips(msg, 2000);
    return false;
  }
  if (device.fromNimbo) await session.run(readVlanMode);
  await session.refresh('', undefined, I18n.t('devDetail.changingSwManageMode'));
  return code === 0;
};
