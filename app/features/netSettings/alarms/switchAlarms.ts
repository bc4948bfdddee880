import { changedIn } from '#/core/helpers/changedIn';
import { getWarningSwitch } from '#/features/notices';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateGroupWarn, type WarnSwitch } from '#/services/cloud/monitor';

/**
 * Switches alarms of these types on or off. Whether they are also sent by mail or WeChat stays as it is. Types that a notice
 * has stopped altogether get both back, because no other page can switch these on.
 */
export const switchAlarms = async (network: NetworkRecord, types: number[], isOn: boolean): Promise<void> => {
  const read = async () => (await atCloud(network, getWarningSwitch)).data ?? [];
  const switched = (await read()).flatMap(({ warnType, warnEnable, warnWxEnable, warnEmailEnable }): WarnSwitch[] => {
    if (!types.includes(warnType)) return [];
    const isBack = isOn && !warnEnable && !warnWxEnable && !warnEmailEnable;
    const ways = isBack ? { warnWxEnable: true, warnEmailEnable: true } : { warnWxEnable, warnEmailEnable };
    return [{ warnType, warnEnable: isOn, ...ways }];
  });
  const isSwitched = async () => {
    const current = await read();
    return switched.every((one) => current.some((other) => !Object.keys(changedIn(one, other)).length));
  };
  // The alarms of the Internet lines are a programme of the network.
  await changeAtCloud(network, () => updateGroupWarn(network, switched), isSwitched).finally(() =>
    expectPrograms(network),
  );
};
