import { refuse } from '#/components/overlay/refuse';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { withSceneSettled } from '#/model/scene/config/waitForDevices';
import { setGuarding } from '#/model/switch/loopGuard';
import { errorMessage } from '#/services/device/DeviceError';
import type { SwitchSession } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';

/**
 * Switches loop prevention over: off if it is on now (`isOnNow`), otherwise on. If the user hasn't asked for it
 * (`isAskedByUser`), he is told only of a failure.
 */
export const antiLoop = async (device: SwitchInUse, session: SwitchSession, isOnNow: boolean, isAskedByUser = true) => {
  trackSwitch(device, I18n.t('devDetail.avoidLoopPowerBtn'));
  trackSwitch(device, I18n.t('NetDevLoopSwitch.loopSingleOperate'), eventRecords.evSetLoqLoopState);
  try {
    await withSceneSettled(device.network, device.fromNimbo, () => setGuarding(device, !isOnNow));
    session.setDetails({ isEnableLoop: !isOnNow });
    if (isAskedByUser)
      toast.showCenterTips(I18n.t(isOnNow ? 'devDetail.avoidLoopClose' : 'devDetail.avoidLoopOpen'), 2000);
  } catch (error) {
    if (isAskedByUser) toast.showCenterTips(errorMessage(error), 2000);
    else refuse(sentences(I18n.t('devDetail.avoidLoopClose'), errorMessage(error)));
  }
};
