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

const byMac = <T extends { mac: string }>(list: readonly T[]) => {
  const groups = new Map<string, T[]>();
  for (const item of list) groups.set(macKey(item.mac), [...(groups.get(macKey(item.mac)) ?? []), item]);
  return groups;
};

/** Returns the guard records. Clients with rules but without a record get one with `isFalseGuard`. */
export const getGuardListAcl = async (sn: string, network: NetworkRecord, fromNimbo = false) => {
  const detail = await callInTenant(network, () => getGuardDetail(network.nimboGroupId));
  const rules = await getAccessCtrlInCheck(network, [], fromNimbo);
  if (!detail.success || !detail.list) return { ...detail, success: false, list: [] };
  if (!rules.success) return { ...detail, success: false, msg: rules.msg, list: [] };
  const ruled = byMac(rules.ruleList);
  const guards = detail.list;
  const list = guards.map(
    (guard) => ({ ...guard, ruleList: ruled.get(macKey(guard.mac)) ?? [] }) as unknown as GuardInfo,
  );
  const guarded = new Set(guards.map(({ mac }) => macKey(mac)));
  for (const [key, ruleList] of ruled) {
    const { mac = '' } = ruleList[0] ?? {};
    const none = { disconnect: 0, pause: 0, auditPolicy: { id: 0, urlFbtEnable: false }, isFalseGuard: true } as const;
    if (!guarded.has(key)) list.push({ mac, sn, ...none, ruleList });
  }
  return { ...detail, success: true, list };
};

type Marks = Pick<AclStaInfo, 'isConfigAcl' | 'isNewGuard' | 'guardInfo'>;

const free = { mac: '', isConfigAcl: false, guardInfo: undefined };

/**
 * Adds the marks to the clients; those without a mark are free. Marked clients that aren't on the network now follow at
 * the end, with their makers.
 */
const mark = async (
  network: CloudNetwork,
  list: readonly AclStaInfo[],
  marks: Map<string, Marks & { mac: string }>,
) => {
  const listedClients = list.map((sta) => {
    const { mac: _, ...found } = marks.get(macKey(sta.mac)) ?? free;
    return { ...sta, ...found };
  });
  const current = new Set(list.map(({ mac }) => macKey(mac)));
  const away = [...marks].filter(([key]) => !current.has(key)).map(([, { mac }]) => mac);
  if (!away.length) return listedClients;
  // Clients that change their MAC have no known maker.
  const reply = await callInTenant(network, () => getOfflineStaOui(away));
  const makers = (reply.success && reply.list) || [];
  const missing = away.map((mac): AclStaInfo => {
    const maker = makers.find((otherMaker) => sameMac(otherMaker.mac, mac));
    const manufacture = maker?.manufactureCn || maker?.organizationCn;
    return { ...maker, manufacture, onlineStatus: 'OFF', ...marks.get(macKey(mac)), mac };
  });
  return [...listedClients, ...missing];
};

/** Marks the clients by their rules alone. */
export const markByRules = async (network: NetworkRecord, list: readonly AclStaInfo[], ruleList: ShownRule[]) => {
  const marks = [...byMac(ruleList)].map(([key, rules]) => {
    const guardInfo = { ruleList: rules, zone: zoneOf(network) };
    const found = { isConfigAcl: true, isNewGuard: false, guardInfo };
    return [key, { ...found, mac: rules[0]?.mac ?? '' }] as const;
  });
  return mark(network, list, new Map(marks));
};

/** The main device, when exactly one is online. */
const onlyMaster = ({ masterList }: NetworkRecord) => {
  const [master, ...more] = masterList?.filter(isOnlineNow) ?? [];
  return more.length ? undefined : master;
};

/** Marks the clients by the gateway's guard list. Throws if it can't be read. */
export const readGuarded = async (
  network: NetworkRecord,
  list: readonly AclStaInfo[],
  onRead = (_guards: GuardInfo[]) => {},
): Promise<AclStaInfo[]> => {
  const master = onlyMaster(network);
  if (!master) return [...list];
  const { success, msg, list: guards } = await getGuardListAcl(master.serialNumber, network, !!network.fromNimbo);
  if (!success) throw new Error(msg);
  if (guards.length) onRead(guards);
  const marks = guards.map((guardInfo) => {
    const found = { isConfigAcl: true, isNewGuard: true, guardInfo: { ...guardInfo, zone: zoneOf(network) } };
    return [macKey(guardInfo.mac), { ...found, mac: guardInfo.mac }] as const;
  });
  return mark(network, list, new Map(marks));
};

const report = (network: NetworkRecord) => (guards: GuardInfo[]) => {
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

const groupInUse = ({ groupList }: AppUsage): string | undefined => {
  const groups = (groupList ?? []) as { name?: string; last?: number }[];
  const latest = groups.reduce((a, b) => ((b.last ?? 0) > (a.last ?? 0) ? b : a), {});
  const isNow = Math.floor(Date.now() / 1000) - (latest.last ?? 0) < IN_USE_SECONDS;
  return isNow && latest.name !== OTHER_APPS ? latest.name : undefined;
};

/** Adds to the clients what they used today. */
export const addUsage = async (network: NetworkRecord, sn: string, list: AclStaInfo[]) => {
  const usage = await getGuardUserAppInfo(network, sn);
  const ofToday = usage.filter(({ time }) => time === 'today');
  return list.map((sta) => {
    const onlineInfo = ofToday.find(({ mac }) => sameMac(mac, sta.mac));
    if (!onlineInfo) return sta;
    const nowAppGroup = groupInUse(onlineInfo);
    return { ...sta, onlineInfo, ...(nowAppGroup ? { nowAppGroup } : {}) };
  });
};

const GUARD_LIST_SINCE = 61;

const presentFirst = (list: AclStaInfo[]) => [...list].sort((a, b) => Number(isOnlineNow(b)) - Number(isOnlineNow(a)));

type AclStaListResult = Omit<StaListResult, 'staList'> & {
  staList?: AclStaInfo[];
  /** The guards or rules could not be read, so a client without a mark may have some. */
  isUnmarked?: boolean;
};

/** Returns the clients with their access to the Internet, those on the network now first. */
export const getAclStaInfoList = async (network: NetworkRecord, fromNimbo: boolean): Promise<AclStaListResult> => {
  const start = Date.now();
  const { success, msg, staList } = await getStaInfoList(network, fromNimbo, undefined, true);
  if (!success) return { success, msg, staList };
  const currentClients = (staList ?? []).map((sta): AclStaInfo => ({ ...sta, isConfigAcl: false, onlineStatus: 'ON' }));
  let marked = currentClients;
  let isUnmarked = false;
  if (judgeNewVersion(network.masterList?.[0]?.softwareVersion, GUARD_LIST_SINCE)) {
    const master = onlyMaster(network);
    const guarded = master && (await readGuarded(network, currentClients, report(network)).catch(() => undefined));
    isUnmarked = !guarded;
    if (master) marked = await addUsage(network, master.serialNumber, guarded ?? currentClients);
  } else {
    const rules = await getAccessCtrlInCheck(network, [], fromNimbo);
    isUnmarked = !rules.success;
    marked = await markByRules(network, currentClients, rules.ruleList);
  }
  console.log('clients with their access', { count: marked.length, ms: Date.now() - start });
  return { success: true, msg: '', staList: presentFirst(marked), ...(isUnmarked && { isUnmarked }) };
};
