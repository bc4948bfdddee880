import type { WeekSchedule } from '#/core/helpers/weekday';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type CloudRequest,
  type CloudResult,
  cloudCall,
  demandDocument,
  demandList,
  failed,
  type GroupId,
  route,
} from '#/services/cloud/cloudCall';
import type { Ssid } from '#/services/device/wireless';
import type { Flag } from '#/services/Flag';

// Each SSID stores when it is on. The network's configuration template stores when the radios are quiet.

/** A named schedule in the cloud. */
type TmngtEntry = { tmngtName: string; type?: string; time?: WeekSchedule };

export type HealthyConfig = {
  enable: boolean;
  tmngtName: string;
  tmngInfo: WeekSchedule | null;
  /** The times as JSON, if they come from the schedule that `tmngtName` names. */
  text?: string;
};

/** "def": on at the times of `ssidTmngInfo`. "all": always on. */
export type HealthSsid = Ssid & {
  tmngt?: { tmngtName: string; tmmode: string; ssidTmngInfo: WeekSchedule | null };
  supportTmngt?: boolean;
};

type Id = string | number;

const timeout = 5000;

const getTmngtConfig = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: TmngtEntry[] }> => ({
    method: 'GET',
    route: route`/service/api/ovra/conf/group/${groupId}/tmngt?access_token=`,
    timeout,
  }),
);

const getConfigTemplate = cloudCall(
  (groupId: GroupId): CloudRequest<{ tempList: { id: Id }[] }> => ({
    method: 'GET',
    route: route`/service/api/conf/group/${groupId}/templates?access_token=`,
    timeout,
  }),
);

const createConfigTemplate = cloudCall((groupId: GroupId) => ({
  method: 'POST',
  route: route`/service/api/conf/quickstart/group/${groupId}?access_token=`,
  data: { scene: 'COMMON', flagAsTemplate: 'false' } satisfies { scene: string; flagAsTemplate: Flag },
  timeout,
}));

const healthy = (templateId: Id) => route`/service/api/ovra/conf/template/${templateId}/healthy?access_token=`;

const readHealthy = cloudCall(
  (templateId: Id): CloudRequest<{ data: HealthyConfig }> => ({ method: 'GET', route: healthy(templateId), timeout }),
);

const writeHealthy = cloudCall((templateId: Id, data: HealthyConfig) => ({
  method: 'PUT',
  route: healthy(templateId),
  data,
  timeout,
}));

// These contain the Wi-Fi passwords, so they are not logged.

const readSsids = cloudCall(
  (groupId: GroupId): CloudRequest<{ list: HealthSsid[] }> => ({
    via: 'direct',
    method: 'GET',
    route: `${route`/ssid/v2/groupid/${groupId}/key/`}{key}`,
    quiet: true,
  }),
);

const writeSsids = cloudCall((groupId: GroupId, list: HealthSsid[]) => ({
  via: 'direct' as const,
  method: 'POST' as const,
  route: `${route`/ssid/config/full/groupid/${groupId}/key/`}{key}`,
  data: { list },
  quiet: true,
}));

/** Runs a call for the network's group in the cloud. An error is returned like a refusal. */
const callForGroup = <R>(
  network: NetworkRecord,
  call: (groupId: number) => Promise<CloudResult<R>>,
): Promise<CloudResult<R>> => inGroup(network, call).catch((error) => failed(error) as CloudResult<R>);

type TemplateId = {
  success: boolean;
  msg: string;
  templateId?: Id;
  /** There is none, and the user may not create one. */
  isNone?: boolean;
};

const readFirstTemplate = async (network: NetworkRecord): Promise<TemplateId> => {
  const { success, msg, tempList } = await callForGroup(network, getConfigTemplate);
  return { success, msg, templateId: success ? demandList(tempList)[0]?.id : undefined };
};

const findOrCreateTemplate = async (network: NetworkRecord): Promise<TemplateId> => {
  const existingTemplate = await readFirstTemplate(network);
  if (!existingTemplate.success || existingTemplate.templateId !== undefined) return existingTemplate;
  const { success, msg, code } = await callForGroup(network, createConfigTemplate);
  if (!success) return { success, msg, isNone: code !== undefined };
  const newTemplate = await readFirstTemplate(network);
  return newTemplate.templateId === undefined ? { ...newTemplate, success: false } : newTemplate;
};

const searches = new Map<NetworkRecord['nimboGroupId'], Promise<TemplateId>>();

/** Returns the network's template, and creates one if it has none. Simultaneous calls share one search. */
export const getConfigTemplateId = (network: NetworkRecord): Promise<TemplateId> => {
  const { nimboGroupId } = network;
  const search =
    searches.get(nimboGroupId) ?? findOrCreateTemplate(network).finally(() => searches.delete(nimboGroupId));
  searches.set(nimboGroupId, search);
  return search;
};

const WHOLE_DAY: [string, string][] = [['00:00', '23:59']];
const always: WeekSchedule = {
  mon: WHOLE_DAY,
  tue: WHOLE_DAY,
  wed: WHOLE_DAY,
  thu: WHOLE_DAY,
  fri: WHOLE_DAY,
  sat: WHOLE_DAY,
  sun: WHOLE_DAY,
};
const isAlways = ({ tmngtName, type }: TmngtEntry) => tmngtName === '所有时段' && type === 'system';

export const neverQuiet: HealthyConfig = { enable: false, tmngtName: '', tmngInfo: null };

/**
 * Reads the hours at which the network's radios are quiet. If the configuration only names a schedule, fills in that
 * schedule's hours. Refusals are returned, not thrown.
 */
export const getHealthyConfig = async (network: NetworkRecord): Promise<CloudResult<{ data: HealthyConfig }>> => {
  const schedules = await callForGroup(network, getTmngtConfig);
  if (!schedules.success) return { success: false, msg: schedules.msg };
  const { templateId, msg, isNone } = await getConfigTemplateId(network);
  if (isNone) return { success: true, msg: '', data: neverQuiet };
  if (templateId === undefined) return { success: false, msg };
  const reply = await callForGroup(network, () => readHealthy(templateId));
  const { data } = reply;
  const onlyNamesSchedule = data?.tmngtName && !Object.keys(data.tmngInfo ?? {}).length;
  if (onlyNamesSchedule) {
    const entry = schedules.list?.find(({ tmngtName }) => tmngtName === data.tmngtName);
    const time = entry && isAlways(entry) ? always : entry?.time;
    if (time) {
      data.tmngInfo = time;
      data.text = JSON.stringify(time);
    }
  }
  return reply;
};

export const setHealthyConfig = async (network: NetworkRecord, config: HealthyConfig): Promise<CloudResult> => {
  const { templateId, msg } = await getConfigTemplateId(network);
  if (templateId === undefined) return { success: false, msg };
  return callForGroup(network, () => writeHealthy(templateId, config));
};

/** Returns all SSIDs of the network. Throws if the cloud leaves them out. */
export const getSsidList = async (network: NetworkRecord): Promise<HealthSsid[]> => {
  const { success, msg, list } = await callForGroup(network, readSsids);
  if (!success) throw new Error(msg);
  return demandList(list);
};

/** Replaces all SSIDs of the network. */
export const saveWifiConfig = (network: NetworkRecord, list: HealthSsid[]): Promise<CloudResult> =>
  callForGroup(network, (groupId) => writeSsids(groupId, list));

type Times = {
  /** Undefined if there is no such schedule. */
  time?: WeekSchedule;
};

/** Returns when the radios are quiet. Throws if that can't be read. */
export const getPowerIsOpen = async (network: NetworkRecord): Promise<Times> => {
  const { success, msg, data } = await getHealthyConfig(network);
  if (!success) throw new Error(msg);
  return { time: demandDocument(data).tmngInfo ?? undefined };
};

/** Returns when the SSID is on, or undefined if it always is. */
export const weekScheduleOf = ({ tmngt }: HealthSsid): WeekSchedule | undefined =>
  (tmngt?.tmmode === 'def' && tmngt.ssidTmngInfo) || undefined;

/** Returns when the Wi-Fi is on, by its first SSID. Throws if that can't be read. */
export const getWitiTimeIsOpen = async (network: NetworkRecord): Promise<Times> => {
  const [main] = await getSsidList(network);
  return { time: main && weekScheduleOf(main) };
};
