import { ask } from '#/components/overlay/ask';
import { _getVlanMode, refreshSwitch, type SwitchScreenParams } from '#/components/switch/switchPage';
import { setVlanMode } from '#/components/switch/switchVlans';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { switchCodes } from '#/services/switch/SwitchPort';
import { trackSwitch } from './trackSwitch';

/** In milliseconds, until a smart switch has changed over. */
const SETTLING = 5000;

/** Has a smart switch manage its VLANs, or makes it plug and play again, after a question. */
export const useVlanMode = (
  device: SwitchScreenParams & { getVlanMode?: () => unknown },
  onDone: (mode: VlanMode) => void,
) => {
  const t = I18n.t;
  const change = useWrite(
    async (mode: VlanMode) => {
      trackSwitch(device, t('switch.swMngModeToggle'));
      const { success, code, msg } = await setVlanMode(device, mode);
      // It may have moved to another address over it, where its page finds it.
      const isLost = !device.fromNimbo && code === switchCodes.unreachable;
      if (!success && !isLost) throw new Error(msg || t('switch.swModeFail'));
      await commonDelay(SETTLING);
      await (device.fromNimbo ? device.getVlanMode?.() : refreshSwitch());
      const now = isLost ? await _getVlanMode(device) : mode;
      if (now && now !== mode) throw new Error(t('switch.swModeFail'));
      return now;
    },
    ['switchVlans', device.item.serialNumber],
    (now) => {
      if (!now) return;
      toast.showCenterTips(t(now === 'MANAGE' ? 'switch.swModeSus' : 'switch.swFoolSus'));
      onDone(now as VlanMode);
    },
  );
  return {
    isBusy: change.isBusy,
    ask: (mode: VlanMode) =>
      ask({
        title: t(mode === 'MANAGE' ? 'switch.askManage' : 'switch.askFool'),
        message: t(mode === 'MANAGE' ? 'switch.foolTip1' : 'switch.sureFoolMode'),
        buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => change.run(mode) }],
      }),
  };
};
