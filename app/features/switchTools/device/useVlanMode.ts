import { ask } from '#/components/overlay/ask';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { setVlanMode } from '#/components/switch/switchVlans';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { trackSwitch } from './trackSwitch';

/** In milliseconds, until a smart switch has changed over. */
const SETTLING = 5000;

/** Has a smart switch manage its VLANs, or makes it plug and play again, after a question. */
export const useVlanMode = (device: SwitchScreenParams & { getVlanMode?: () => unknown }) => {
  const t = I18n.t;
  const change = useWrite(
    async (mode: VlanMode) => {
      trackSwitch(device, t('switch.swMngModeToggle'));
      const { success, msg } = await setVlanMode(device, mode);
      if (!success) throw new Error(msg || t('switch.swModeFail'));
      await commonDelay(SETTLING);
      device.getVlanMode?.();
      return mode;
    },
    ['switchVlans', device.item.serialNumber],
    (mode) => toast.showCenterTips(t(mode === 'MANAGE' ? 'switch.swModeSus' : 'switch.swFoolSus')),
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
