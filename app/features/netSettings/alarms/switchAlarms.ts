import { getWarningSwitch } from '#/features/notices';
import { expectPrograms } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateGroupWarn, type WarnSwitch } from '#/services/cloud/monitor';
import { callInTenant } from '#/services/cloud/tenants';

/**
 * Whether the cloud raises alarms of these types. Who hears of them by mail or WeChat goes on to do so. What was stopped
 * altogether, as a notice offers it, comes back in all ways: no other page can bring them back.
 */
export const switchAlarms = async (
  network: NetworkRecord,
  types: number[],
  isOn: boolean,
): Promise<{ success: boolean; msg: string }> => {
  const { success, msg, data = [] } = await callInTenant(network, () => getWarningSwitch(network.nimboGroupId));
  if (!success) return { success, msg };
  const switched = data.flatMap(({ warnType, warnEnable, warnWxEnable, warnEmailEnable }): WarnSwitch[] => {
    if (!types.includes(warnType)) return [];
    const isBack = isOn && !warnEnable && !warnWxEnable && !warnEmailEnable;
    const ways = isBack ? { warnWxEnable: true, warnEmailEnable: true } : { warnWxEnable, warnEmailEnable };
    return [{ warnType, warnEnable: isOn, ...ways }];
  });
  // The alarms of the Internet lines are a programme of the network.
  return callInTenant(network, () => updateGroupWarn(network, switched)).finally(() => expectPrograms(network));
};
