import { getWarningSwitch } from '#/features/notices';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateGroupWarn, type WarnSwitch } from '#/services/cloud/monitor';
import { callInTenant } from '#/services/cloud/tenants';

/** Whether the cloud raises alarms of these types. Who hears of them by mail or WeChat goes on to do so. */
export const switchAlarms = (network: NetworkRecord, types: number[], isOn: boolean) =>
  callInTenant(network, async () => {
    const { success, msg, data = [] } = await getWarningSwitch(network.nimboGroupId);
    if (!success) return { success, msg };
    const switched = data.flatMap(({ warnType, warnWxEnable, warnEmailEnable }): WarnSwitch[] =>
      types.includes(warnType) ? [{ warnType, warnEnable: isOn, warnWxEnable, warnEmailEnable }] : [],
    );
    return updateGroupWarn(network, switched);
  });
