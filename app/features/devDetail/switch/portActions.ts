import { ask } from '#/components/overlay/ask';
import { Loading } from '#/components/overlay/Loading';
import { refuse } from '#/components/overlay/refuse';
import { tell } from '#/components/overlay/tell';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { askWithRisk } from '#/features/upgrade';
import { changeAtCloud } from '#/model/cloud/atCloud';
import { askSwitch } from '#/model/switch/askSwitch';
import { placeOf } from '#/model/switch/portPlace';
import { errorMessage } from '#/services/device/DeviceError';
import { restartPort, restartPortFep } from '#/services/switch/cloud/poe';
import { loqRebootPoePort } from '#/services/switch/loq/loqPorts';
import type { ServiceResult, SwitchPort } from '#/services/switch/SwitchPort';
import { kestroUpdatePortSpecial } from '#/services/switch/webApi/switchCommand';
import { mayAct } from '../common/mayChange';
import { type SwitchInUse, trackSwitch } from './switchInUse';

/** Cuts the power that a port supplies for a moment, so that the device on it restarts. Throws if that fails. */
export const cutPower = async (device: SwitchInUse, { alias, port }: SwitchPort): Promise<unknown> => {
  const { network, item, fromNimbo, isLoq, isFep } = device;
  const { serialNumber: sn } = item;
  if (fromNimbo) {
    const cut = () => (isFep ? restartPortFep({ sn, aliasList: [alias] }) : restartPort({ sn, portId: port }));
    return changeAtCloud(network, cut);
  }
  return ensureSuccess(
    askSwitch<Pick<ServiceResult, 'code' | 'msg'>>(device, (ip, login) =>
      isLoq
        ? loqRebootPoePort(ip, login, port)
        : kestroUpdatePortSpecial(ip, login, 'devSta.set', 'poe', { rebootList: [port] }),
    ),
  );
};

/** Returns why a port's power can't be restarted now, or undefined if it can. */
const whyNoRestart = ({ poeStatus, poeAdminStatus }: SwitchPort, isOnline: boolean): string | undefined => {
  if (!isOnline) return I18n.t('devDetail.devOffNotReboot');
  if (poeStatus === 'On') return undefined;
  if (poeStatus === 'Off' && poeAdminStatus === 'On') return I18n.t('devDetail.poeUnableNotReboot');
  const state = { Erroneous: 'common.abnormal', Off: 'common.off', Unsupport: 'common.notSupport' }[poeStatus ?? 'Off'];
  return I18n.t('devDetail.poeUnableReboot', { poeStatusNameEn: I18n.t(state) });
};

/**
 * Restarts the power of a port once the user has agreed, and tells him the result. If that isn't possible, says why.
 * `isOnline`: whether the switch is. `onDone`: called when he has read the result, unless it failed. On site (not
 * `fromNimbo`), the phone has to be on the network's Wi-Fi; elsewhere the user needs the right to change the network.
 */
export const restartPower = async (device: SwitchInUse, port: SwitchPort, isOnline: boolean, onDone: () => void) => {
  const motion = I18n.t('switch.rebootPoe');
  // One event counts all actions at switches, the other one only this.
  trackSwitch(device, motion);
  trackSwitch(device, motion, eventRecords.evSetLoqPoe);
  if (!(await mayAct(device))) return;
  const reason = whyNoRestart(port, isOnline);
  if (reason) return void refuse(reason);
  const restart = async () => {
    // Blocks the page, because a second press would cut the power again.
    Loading.show({ text: I18n.t('common.pleaseWait2') });
    try {
      const isSure = await isConfirmed(cutPower(device, port));
      const result = I18n.t(isSure ? 'utils.devRebootPoeSuccess' : 'common.notSeenYet');
      tell('common.notice', result, [{ text: I18n.t('common.gotit'), onPress: onDone }]);
    } catch (error) {
      refuse(errorMessage(error));
    } finally {
      Loading.hide();
    }
  };
  const question = I18n.t('devDetail.sureRebootDevPoe', { portIdEn: placeOf(port) });
  await askWithRisk(device.network, (risk) =>
    ask({
      title: I18n.t('common.notice'),
      message: sentences(question, risk),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        { text: I18n.t('devDetail.restart'), onPress: () => void restart() },
      ],
    }),
  );
};
