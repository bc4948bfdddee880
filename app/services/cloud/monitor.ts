import { Urls } from '#/core/constants/Urls';
import {
  type CloudNetwork,
  type CloudRequest,
  cloudCall,
  failText,
  type GroupId,
  route,
} from '#/services/cloud/cloudCall';

/** One WAN line of a network's gateway, its rates in Mbps. */
export type WanLine = {
  alias: string;
  intfName: string;
  wanName: string;
  ip: string;
  mask: string;
  isp: string;
  upload: number;
  download: number;
};

export const getBandWidthConfig = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ wanList: WanLine[]; wanNum: number; totalMbps: number }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/bandwidth/config?group_id=${nimboGroupId}&access_token=`,
    data: {},
    timeout: 30000,
    wait: 30000,
  }),
  (reply) => ({ ...reply, success: reply.code === 0, wanNum: reply.wanNum ?? reply.wanList?.length }),
);

/** Selects the warnings of one network or of all. */
export type WarnQuery = {
  page: number;
  perPage: number;
  groupId?: GroupId;
  sn?: string;
  startTime?: number;
  endTime?: number;
  /** True for warnings that are over, false for open ones. */
  isEliminate?: boolean;
  allOvra?: boolean;
  warningTypes?: number[];
};

export const getWarnLog = cloudCall(
  (data: WarnQuery): CloudRequest<{ logList: Record<string, unknown>[]; totalCount: number }> => ({
    via: 'direct',
    method: 'POST',
    route: Urls.nimboPath.getWarnLog,
    data,
    failure: failText('utils.commonWarnQueryFail'),
  }),
  ({ code, msg, logList, totalCount }) => ({ code, msg, data: logList, totalCount, needLog: false }),
);

/** How the user is told about one kind of warning. */
export type WarnSwitch = { warnType: number; warnEnable: boolean; warnWxEnable: boolean; warnEmailEnable: boolean };

export const getWarnConfList = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ data: WarnSwitch[] }> => ({
    method: 'GET',
    route: route`/service/api/warn/${nimboGroupId}/config?access_token=`,
    data: {},
  }),
);

export const updateGroupWarn = cloudCall(
  ({ nimboGroupId }: CloudNetwork, cfgList: WarnSwitch[]) => ({
    method: 'POST',
    route: route`/service/api/warn/${nimboGroupId}/config?access_token=`,
    data: { cfgList },
  }),
  () => ({}),
);
