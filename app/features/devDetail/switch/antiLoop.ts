import { askSwitch } from '#/components/switch/askSwitch';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { resetPortLoopCommon, resetPortLoopNimboCommon } from '#/model/switch/loopGuard';
import { withTenant } from '#/services/cloud/tenants';
import { switchCodes } from '#/services/switch/SwitchPort';
import { guardedPorts } from './details';
import type { SwitchSession } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';

/** Turns loop prevention off when it `isOn`, otherwise on. Only who was asked for it (`isAsked`) is told how it went. */
export const antiLoop = async (device: SwitchInUse, session: SwitchSession, isOn: boolean, isAsked = true) => {
  const state = session.get();
  if (!state) return;
  const { network, item, fromNimbo, isLoq } = device;
  trackSwitch(device, I18n.t('devDetail.avoidLoopPowerBtn'));
  trackSwitch(device, I18n.t('NetDevLoopSwitch.loopSingleOperate'), eventRecords.evSetLoqLoopState);
  const { panel } = state;
  const ports = guardedPorts(panel);
  const writeOnSite = async () => {
    const outcome = await resetPortLoopCommon(isLoq, ports, item, isOn ? 0 : 1, panel.groupPorts);
    return { ...outcome, code: outcome.codeValue ?? switchCodes.failed };
  };
  const { codeValue, showText } = fromNimbo
    ? await withTenant(network, () =>
        resetPortLoopNimboCommon({ enable: !isOn }, item.serialNumber, isLoq, ports, panel.groupPorts),
      )
    : await askSwitch(device, writeOnSite);
  if (codeValue === 0) session.set({ isEnableLoop: !isOn });
  if (isAsked && showText) toast.showCenterTips(showText, 2000);
};
