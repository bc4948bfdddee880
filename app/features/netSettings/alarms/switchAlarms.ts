import { changedIn } from '#/core/helpers/changedIn';
import { getWarningSwitch } from '#/features/notices';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateGroupWarn, type WarnSwitch } from '#/services/cloud/monitor';

/**
 * Switches alarms of these types on or off. Whether they are also sent by mail or WeChat stays as it is. A type that
 * was switched off from a notice has lost both. Switched on here, it gets them back, because no other page can do that.
 */
export const switchAlarms = async (network: NetworkRecord, types: number[], isOn: boolean): Promise<void> => {
  const readSwitches = async () => (await atCloud(network, getWarningSwitch)).data ?? [];
  const switchesBefore = (await readSwitches()).filter(({ warnType }) => types.includes(warnType));
  const newSwitches = switchesBefore.map(({ warnType, warnEnable, warnWxEnable, warnEmailEnable }): WarnSwitch => {
    const wasStopped = !warnEnable && !warnWxEnable && !warnEmailEnable;
    if (isOn && wasStopped) return { warnType, warnEnable: true, warnWxEnable: true, warnEmailEnable: true };
    return { warnType, warnEnable: isOn, warnWxEnable, warnEmailEnable };
  });
  const isDone = async () => {
    const currentSwitches = await readSwitches();
    return newSwitches.every((newSwitch) =>
      currentSwitches.some((currentSwitch) => !Object.keys(changedIn(newSwitch, currentSwitch)).length),
    );
  };
  // The network's page shows whether the Internet lines raise alarms, so it has to read that again.
  await changeAtCloud(network, () => updateGroupWarn(network, newSwitches), isDone).finally(() =>
    markProgramsOutdated(network),
  );
};
