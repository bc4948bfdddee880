import { macKey, sameMac } from '#/core/helpers/mac';
import { judgeNewVersion } from '#/core/helpers/version';
import { type EventRecord, eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type AppUsage, getGuardDetail, getGuardUserAppInfo } from '#/services/cloud/childGuard';
import type { CloudNetwork } from '#/services/cloud/cloudCall';
import { getOfflineStaOui } from '#/services/cloud/deviceClients';
import { callInTenant } from '#/services/cloud/tenants';
import { getAccessCtrlInCheck } from './aclDocument';
import type { ShownRule } from './aclRules';
import { getStaInfoList, type StaInfo, type StaListResult } from './getStaInfoList';
import { zoneOf } from './routerZone';

/** One guarded client, as the gateway's guard list has it, with its rules. */
export type GuardInfo = {
  mac: string;
  sn: string;
  /** 0 when not set. */
  disconnect: number;
  pause: number;
  auditPolicy?: {
    id: string | number;
    urlFbtEnable: boolean;
    appFbtList?: string[];
    urlFbtList?: string[];
  };
  ruleList: ShownRule[];
  /** The time zone of the router's clock. */
  zone?: string;
  /** It has rules and no guard record. */
  isFalseGuard?: true;
};

/** A client with what is known of its access to the Internet. */
export type AclStaInfo = StaInfo & {
  /** It has rules or a guard record. */
  isConfigAcl?: boolean;
  /** This comes from the gateway's guard list, not from rules alone. */
  isNewGuard?: boolean;
  guardInfo?: Partial<GuardInfo>;
  /** What the client used today. */
  onlineInfo?: AppUsage;
  /** The kind of application that the client uses now. */
  nowAppGroup?: string;
};

const groupByMac = (rules: readonly ShownRule[]) => {
  const groups = new Map<string, ShownRule[]>();
  for (const rule of rules) groups.set(macKey(rule.mac), [...(groups.get(macKey(rule.mac)) ?? []), rule]);
  return groups;
};

/** A guard record for a client that has only rules. */
const createFalseGuard = (sn: string, ruleList: ShownRule[]): GuardInfo => ({
  mac: ruleList[0]?.mac ?? '',
  sn,
  disconnect: 0,
  pause: 0,
  auditPolicy: { id: 0, urlFbtEnable: false },
  isFalseGuard: true,
  ruleList,
});

/** Returns the guard records. Clients with rules but without a record get one with `isFalseGuard`. */
export const getGuardListAcl = async (sn: string, network: NetworkRecord, fromNimbo = false) => {
  const guards = await callInTenant(network, () => getGuardDetail(network.nimboGroupId));
  const rules = await getAccessCtrlInCheck(network, [], fromNimbo);
  if (!guards.success || !guards.list) return { ...guards, success: false, list: [] };
  if (!rules.success) return { ...guards, success: false, msg: rules.msg, list: [] };
  const rulesOfClients = groupByMac(rules.ruleList);
  const list = guards.list.map(
    (guard) => ({ ...guard, ruleList: rulesOfClients.get(macKey(guard.mac)) ?? [] }) as unknown as GuardInfo,
  );
  const guardedMacs = new Set(list.map(({ mac }) => macKey(mac)));
  for (const [key, ruleList] of rulesOfClients) {
    if (!guardedMacs.has(key)) list.push(createFalseGuard(sn, ruleList));
  }
  return { ...guards, success: true, list };
};

/** What is known of a client's access to the Internet. */
type AccessMark = Pick<AclStaInfo, 'mac' | 'isConfigAcl' | 'isNewGuard' | 'guardInfo'>;

/** Returns the clients of these MACs, which aren't on the network now, with their makers. */
const readOfflineClients = async (network: CloudNetwork, macs: string[]): Promise<AclStaInfo[]> => {
  if (!macs.length) return [];
  // Clients that change their MAC have no known maker.
  const reply = await callInTenant(network, () => getOfflineStaOui(macs));
  const makers = (reply.success && reply.list) || [];
  return macs.map((mac) => {
    const maker = makers.find((otherMaker) => sameMac(otherMaker.mac, mac));
    return { ...maker, manufacture: maker?.manufactureCn || maker?.organizationCn, onlineStatus: 'OFF', mac };
  });
};

/** Adds the marks to the clients. Marked clients that aren't on the network now follow at the end. */
const addMarks = async (network: CloudNetwork, clients: readonly AclStaInfo[], marks: AccessMark[]) => {
  const markOf = new Map(marks.map((mark) => [macKey(mark.mac), mark]));
  const withMark = (client: AclStaInfo): AclStaInfo => {
    const mark = markOf.get(macKey(client.mac)) ?? { isConfigAcl: false, guardInfo: undefined };
    return { ...client, ...mark, mac: client.mac };
  };
  const onlineMacs = new Set(clients.map(({ mac }) => macKey(mac)));
  const missingMacs = [...markOf].filter(([key]) => !onlineMacs.has(key)).map(([, { mac }]) => mac);
  return [...clients, ...(await readOfflineClients(network, missingMacs))].map(withMark);
};

/** Marks the clients by their rules alone. */
export const markByRules = async (network: NetworkRecord, list: readonly AclStaInfo[], ruleList: ShownRule[]) => {
  const marks = [...groupByMac(ruleList).values()].map(
    (rules): AccessMark => ({
      mac: rules[0]?.mac ?? '',
      isConfigAcl: true,
      isNewGuard: false,
      guardInfo: { ruleList: rules, zone: zoneOf(network) },
    }),
  );
  return addMarks(network, list, marks);
};

/** Returns the main device, or undefined unless exactly one is online. */
const onlyMasterOf = ({ masterList }: NetworkRecord) => {
  const [master, ...otherMasters] = masterList?.filter(isOnlineNow) ?? [];
  return otherMasters.length ? undefined : master;
};

/**
 * Adds to each client the limits on its Internet access that the gateway keeps for it, such as a child's hours, and
 * returns all clients. `onRead` gets the gateway's whole list of limits, unless that is empty. Throws if it can't be
 * read. Unless exactly one main device is online, the clients come back unchanged.
 */
export const readGuarded = async (
  network: NetworkRecord,
  list: readonly AclStaInfo[],
  onRead = (_guards: GuardInfo[]) => {},
): Promise<AclStaInfo[]> => {
  const master = onlyMasterOf(network);
  if (!master) return [...list];
  const { success, msg, list: guards } = await getGuardListAcl(master.serialNumber, network, !!network.fromNimbo);
  if (!success) throw new Error(msg);
  if (guards.length) onRead(guards);
  const marks = guards.map(
    (guardInfo): AccessMark => ({
      mac: guardInfo.mac,
      isConfigAcl: true,
      isNewGuard: true,
      guardInfo: { ...guardInfo, zone: zoneOf(network) },
    }),
  );
  return addMarks(network, list, marks);
};

/** Reports for the usage statistics what the guards forbid. */
const reportGuards = (network: NetworkRecord, guards: GuardInfo[]) => {
  const track = (event: EventRecord<object | null>, data: object) => trackEvent(event, data, { network });
  track(eventRecords.rspGuardNum, { num: guards.length });
  for (const { ruleList, auditPolicy } of guards) {
    track(eventRecords.rspGuardAccessTime, { time: ruleList });
    track(eventRecords.rspGuardAppCategory, { appFbtList: auditPolicy?.appFbtList });
    track(eventRecords.rspGuardUrlFbtList, { urlList: auditPolicy?.urlFbtList });
  }
};

const IN_USE_SECONDS = 300;
const OTHER_APPS = '其他';

/** Returns the kind of application that the client has used within the last minutes, if it has a name. */
const currentGroupOf = ({ groupList }: AppUsage): string | undefined => {
  const groups = (groupList ?? []) as { name?: string; last?: number }[];
  const latest = groups.reduce((a, b) => ((b.last ?? 0) > (a.last ?? 0) ? b : a), {});
  const isNow = Math.floor(Date.now() / 1000) - (latest.last ?? 0) < IN_USE_SECONDS;
  return isNow && latest.name !== OTHER_APPS ? latest.name : undefined;
};

/** Adds to the clients what they used today. */
export const addUsage = async (network: NetworkRecord, sn: string, list: AclStaInfo[]) => {
  const usage = await getGuardUserAppInfo(network, sn);
  const ofToday = usage.filter(({ time }) => time === 'today');
  return list.map((client) => {
    const onlineInfo = ofToday.find(({ mac }) => sameMac(mac, client.mac));
    if (!onlineInfo) return client;
    const nowAppGroup = currentGroupOf(onlineInfo);
    return { ...client, onlineInfo, ...(nowAppGroup ? { nowAppGroup } : {}) };
  });
};

const GUARD_LIST_SINCE = 61;

const sortOnlineFirst = (list: AclStaInfo[]) =>
  [...list].sort((a, b) => Number(isOnlineNow(b)) - Number(isOnlineNow(a)));

type AclStaListResult = Omit<StaListResult, 'staList'> & {
  staList?: AclStaInfo[];
  /** The guards or rules could not be read, so a client without a mark may have some. */
  isUnmarked?: boolean;
};

type MarkedClients = { clients: AclStaInfo[]; isUnmarked: boolean };

/** Marks the clients by the gateway's guard list, and adds what they used today. */
const markWithUsage = async (network: NetworkRecord, clients: AclStaInfo[]): Promise<MarkedClients> => {
  const master = onlyMasterOf(network);
  if (!master) return { clients, isUnmarked: true };
  const markedClients = await readGuarded(network, clients, (guards) => reportGuards(network, guards)).catch(
    () => undefined,
  );
  return {
    clients: await addUsage(network, master.serialNumber, markedClients ?? clients),
    isUnmarked: !markedClients,
  };
};

/** Marks the clients of a network whose gateway has no guard list. */
const readRulesAndMark = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  clients: AclStaInfo[],
): Promise<MarkedClients> => {
  const { success, ruleList } = await getAccessCtrlInCheck(network, [], fromNimbo);
  return { clients: await markByRules(network, clients, ruleList), isUnmarked: !success };
};

/** Returns the clients with their access to the Internet, those on the network now first. */
export const getAclStaInfoList = async (network: NetworkRecord, fromNimbo: boolean): Promise<AclStaListResult> => {
  const startedAt = Date.now();
  const { success, msg, staList } = await getStaInfoList(network, fromNimbo, undefined, true);
  if (!success) return { success, msg, staList };
  const onlineClients = (staList ?? []).map(
    (client): AclStaInfo => ({ ...client, isConfigAcl: false, onlineStatus: 'ON' }),
  );
  const hasGuardList = judgeNewVersion(network.masterList?.[0]?.softwareVersion, GUARD_LIST_SINCE);
  const { clients, isUnmarked } = hasGuardList
    ? await markWithUsage(network, onlineClients)
    : await readRulesAndMark(network, fromNimbo, onlineClients);
  console.log('clients with their access', { count: clients.length, ms: Date.now() - startedAt });
  return { success: true, msg: '', staList: sortOnlineFirst(clients), ...(isUnmarked && { isUnmarked }) };
};
