import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';
import type { WarnSwitch } from '#/services/cloud/monitor';

const TIMEOUT_MS = 5000;

// To be called in the network's tenant.

/** Returns which types of alarms are reported to the network's users. */
export const getWarningSwitch = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: WarnSwitch[] }> => ({
    method: 'GET',
    route: route`/service/api/warn/${groupId}/config?access_token=`,
    data: {},
    timeout: TIMEOUT_MS,
  }),
  // An answer without the list doesn't mean that it is empty.
  ({ code, msg = '', data }) => ({ success: code === 0 && !!data, msg, data: data ?? [] }),
);

export const switchWarning = cloudCall(
  (groupId: GroupId, warnType: number, enable: boolean = true) => {
    const cfgList: WarnSwitch[] = [{ warnType, warnEnable: enable, warnWxEnable: enable, warnEmailEnable: enable }];
    return {
      method: 'POST',
      route: route`/service/api/warn/${groupId}/config?access_token=`,
      data: { cfgList },
      timeout: TIMEOUT_MS,
    };
  },
  ({ code, msg = '' }) => ({ code, msg }),
);
