import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { type CloudNetwork, type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

// What a home router lets the guarded clients do. `sn` is the router's serial number, `mac` the client's address.

/** A client under supervision. */
export type CloudGuard = {
  mac: string;
  sn: string;
  /** 0 when not set. */
  pause: number;
  /** Minutes without Internet; 0 once they are over. */
  disconnect: number;
  auditPolicy?: {
    id: string | number;
    /** Whether web addresses are filtered. */
    urlFbtEnable: boolean;
    /** The groups of applications and the web addresses that are blocked. */
    appFbtList?: string[];
    urlFbtList?: string[];
  };
};

export const getGuardDetail = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: CloudGuard[] }> => ({
    method: 'GET',
    route: route`/service/api/wim/conf/child_guard/guard_detail/group/${groupId}?access_token=`,
    data: {},
  }),
);

/** `data` is the new record. */
export const addGuard = cloudCall(
  (mac: string, sn: string): CloudRequest<{ data: CloudGuard }> => ({
    method: 'POST',
    route: route`/service/api/wim/conf/child_guard/action/init?mac=${mac}&sn=${sn}&access_token=`,
    data: {},
  }),
);

/** Ends the supervision of the clients in `list`. */
export const delGuard = cloudCall((_macs: unknown, sn: string, list: string[]) => ({
  method: 'DELETE',
  route: route`/service/api/wim/conf/child_guard/action/del_user?sn=${sn}&access_token=`,
  data: { list },
}));

export const setGuardAlias = cloudCall((mac: string, sn: string, name: string) => ({
  method: 'POST',
  route: route`/service/api/wim/conf/child_guard/user/names?sn=${sn}&access_token=`,
  data: { list: [{ mac, name }] } satisfies { list: { mac: string; name: string }[] },
}));

/** `pause` lifts all restrictions, `disconnect` cuts the client off for a time. If both are false, both end. */
export const setGuardOneKey = cloudCall(
  (mac: string, sn: string, pause: boolean, disconnect: boolean, disconnectTime?: string | number) => ({
    method: 'PUT',
    route: route`/service/api/wim/conf/child_guard/action/pause_or_disconnect?mac=${mac}&disconnect=${disconnect}&pause=${pause}&sn=${sn}&disconnect_time=${disconnectTime ?? 0}&access_token=`,
    data: {},
  }),
);

/** `enable` blocks a group of applications. */
export const setGuardAppEnable = cloudCall((mac: string, sn: string, enable: boolean, app: string) => ({
  method: 'PUT',
  route: route`/service/api/wim/conf/child_guard/audit_policy/app_switch?app=${app}&enable=${enable}&mac=${mac}&sn=${sn}&access_token=`,
  data: {},
}));

/** Whether web addresses are filtered. */
export const setGuardUrlSwitch = cloudCall((mac: string, sn: string, enable: boolean) => ({
  method: 'PUT',
  route: route`/service/api/wim/conf/child_guard/audit_policy/url_fbt_switch?enable=${enable}&mac=${mac}&sn=${sn}&access_token=`,
  data: {},
}));

const websiteRouteOf = (mac: string, sn: string, url: string) =>
  route`/service/api/wim/conf/child_guard/audit_policy/url?mac=${mac}&sn=${sn}&url=${url}&access_token=`;

export const addWebsiteUrl = cloudCall((mac: string, sn: string, url: string, data: object) => ({
  method: 'POST',
  route: websiteRouteOf(mac, sn, url),
  data,
}));

export const delWebsiteUrl = cloudCall((mac: string, sn: string, url: string) => ({
  method: 'DELETE',
  route: websiteRouteOf(mac, sn, url),
  data: {},
}));

/** Tells the router to report which applications its clients used. */
export const triggerUserAppInfo = cloudCall((sn: string) => ({
  method: 'POST',
  route: route`/service/api/device/trigger/entry?sn=${sn}&type=USER_APP_INFO&access_token=`,
  data: {},
}));

export const getUserAppInfoTriggerState = cloudCall(
  (sn: string): CloudRequest<{ data: { triggerTime?: number; state?: string } }> => ({
    method: 'GET',
    route: route`/service/api/device/trigger/entry/status?sn=${sn}&type=USER_APP_INFO&access_token=`,
    data: {},
  }),
);

/** What one client used on one day. `time` is "today" for the current day. */
export type AppUsage = {
  mac: string;
  time: string;
  /** When each group of applications was used last, in seconds since the epoch. */
  groupList: Record<string, unknown>[];
  /** Seconds in total. */
  online?: number;
  /** Seconds for each group of applications. */
  appList?: { name: string; online: number }[];
};

export const getUserAppInfoEntry = cloudCall(
  (sn: string): CloudRequest<{ updateTime: number; data: AppUsage[] }> => ({
    method: 'GET',
    route: route`/service/api/device/entry/user_app_info?sn=${sn}&access_token=`,
    data: {},
  }),
);

const POLL_INTERVAL_MS = 1000;
const MAX_POLLS = 10;

/**
 * Returns which apps a network's clients used, as the router `sn` has reported it. Waits until the report that was
 * requested last has come. If it hasn't after a while, returns an empty list or the report before: call again.
 */
export const getGuardUserAppInfo = async (network: CloudNetwork, sn = ''): Promise<AppUsage[]> => {
  let pollCount = 0;
  const readState = async () => {
    pollCount++;
    const reply = await callInTenant(network, () => getUserAppInfoTriggerState(sn));
    return (reply.success && reply.data) || {};
  };
  const pace = { every: POLL_INTERVAL_MS, tries: MAX_POLLS };
  const endState = await poll(readState, ({ state }) => state !== 'EXECUTING', pace);
  if (!endState) return [];

  const { state = 'FINISH', triggerTime } = endState;
  const report = state === 'FINISH' ? await callInTenant(network, () => getUserAppInfoEntry(sn)) : undefined;
  const usage = (report?.success && report.data) || [];
  const isNew = !!report?.success && !!triggerTime && (report.updateTime ?? 0) > triggerTime;
  if (isNew || pollCount === MAX_POLLS) return usage;
  // The caller asks again, but not at once.
  await commonDelay(POLL_INTERVAL_MS);
  return [];
};
