import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, failText, type GroupId } from '#/services/cloud/cloudCall';
import { switchRead, whole } from './calls';

const { nimboPath } = Urls;

type SwitchDetail = { productClass?: string; productType?: string; serialNumber?: string } & Record<string, unknown>;

export const getDevDetail = switchRead(
  'utils.getDevDetailFail',
  (sn: string): CloudRequest<SwitchDetail> => ({ method: 'GET', route: nimboPath.getDevDetail(sn) }),
  whole,
);

/** An alarm about a port names it in `identityKey`. */
export type Alarm = { identityKey?: string } & Record<string, unknown>;

type AlarmQuery = { groupId?: GroupId; sn?: string; page?: number; perPage?: number };

/** The open alarms of a network or of one switch. */
export const getAlarm = cloudCall(
  (query: AlarmQuery): CloudRequest<{ logList: Alarm[]; totalCount: number }> => ({
    via: 'direct',
    method: 'POST',
    route: nimboPath.getWarnLog,
    data: { ...query, isEliminate: false } satisfies AlarmQuery & { isEliminate: boolean },
    failure: failText('utils.commonAlarmQueryFail'),
  }),
  ({ code, msg, logList, totalCount }) => ({ code, msg, data: logList, totalCount }),
);

/** Unusual traffic at the port `name`. `exception` holds the codes of its kinds. */
export type TrafficException = { name: string; exception: string };

/** The network's ports with unusual traffic. The report doesn't say at which switch they are. */
export const getException = switchRead(
  'utils.abnormalFlowReportFail',
  (groupId: GroupId): CloudRequest<{ expList: TrafficException[] }> => ({
    via: 'direct',
    method: 'POST',
    route: nimboPath.exception,
    data: { groupId, page: 1, perPage: 32, test: false },
  }),
  ({ expList }) => expList,
);
