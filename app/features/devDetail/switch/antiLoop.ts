import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { setGuarding } from '#/model/switch/loopGuard';
import { messageOf } from '#/services/device/DeviceError';
import type { SwitchSession } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';

/** Turns loop prevention off when it `isOn`, otherwise on. Only who was asked for it (`isAsked`) is told how it went. */
export const antiLoop = async (device: SwitchInUse, session: SwitchSession, isOn: boolean, isAsked = true) => {
  trackSwitch(device, I18n.t('devDetail.avoidLoopPowerBtn'));
  trackSwitch(device, I18n.t('NetDevLoopSwitch.loopSingleOperate'), eventRecords.evSetLoqLoopState);
  const said = await setGuarding(device, !isOn).then(() => {
    session.set({ isEnableLoop: !isOn });
    return I18n.t(isOn ? 'devDetail.avoidLoopClose' : 'devDetail.avoidLoopOpen');
  }, messageOf);
  if (isAsked) toast.showCenterTips(said, 2000);
};
