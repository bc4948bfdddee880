import { formatDevMac, sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import {
  deleteAccessCtrlByMac,
  endAclOneKey,
  setAclOneKeyAllow,
  setAclOneKeyBlokenNet,
} from '#/model/clients/aclDocument';
import { checkClientName, renameClient } from '#/model/clients/renameClient';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  addGuard,
  addWebsiteUrl,
  type CloudGuard,
  delGuard,
  delWebsiteUrl,
  getGuardDetail,
  setGuardAlias,
  setGuardAppEnable,
  setGuardOneKey,
  setGuardUrlSwitch,
} from '#/services/cloud/childGuard';
import { type CloudResult, demandList } from '#/services/cloud/cloudCall';
import { getOfflineStaOui } from '#/services/cloud/deviceClients';
import { callInTenant } from '#/services/cloud/tenants';
import { ensureWritable } from '../shared/ensureWritable';
import { onlineRouter } from '../shared/onlineRouter';
import { guardSn, hasGuardService } from './guarded';

type Test = (guard: CloudGuard | undefined) => boolean;

/** The client's guard as it is now. Fails when that can't be read. */
const readGuard = async (network: NetworkRecord, mac: string) => {
  const { success, msg, list } = await callInTenant(network, () => getGuardDetail(network.nimboGroupId));
  if (!success) throw new Error(msg);
  return demandList(list).find((guard) => sameMac(guard.mac, mac));
};

/** Changes a client's guard. When the answer got lost, the guard itself tells whether it was done. */
const change = async (network: NetworkRecord, mac: string, ask: () => Promise<CloudResult>, isDone: Test) => {
  const { success, code, msg } = await callInTenant(network, ask);
  const isLost = !success && code === undefined;
  if (success || (isLost && (await readGuard(network, mac).then(isDone, () => false)))) return;
  throw new Error(msg);
};

const demand = ({ success, msg }: { success: boolean; msg: string }) => {
  if (!success) throw new Error(msg);
};

/** A client is known by its address alone while it is away, unless somebody has named it. */
const keepShownName = async (network: NetworkRecord, client: AclStaInfo) => {
  const name = clientName(client);
  if (sameMac(name, client.mac) || checkClientName(name)) return;
  // Somebody may have done so since the client was read.
  const { success, list } = await callInTenant(network, () => getOfflineStaOui([formatDevMac(client.mac)]));
  if (success && !list?.[0]?.alias) await renameClient(network, client.mac, name).catch(() => {});
};

/** Gives the client as it is then. */
export const startGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<AclStaInfo> => {
  const { mac, guardInfo } = client;
  await ensureWritable(network);
  const { router, reason } = onlineRouter(network);
  if (!router) throw new Error(reason);
  // Without the new guard in it the answer says nothing.
  const ask = async () => {
    const reply = await addGuard(formatDevMac(mac), router.serialNumber);
    return reply.success && !reply.data ? { success: false, msg: I18n.t('guardKid.notAdded') } : reply;
  };
  // Somebody else may have begun: what he has set stays.
  if (!(await readGuard(network, mac))) await change(network, mac, ask, (guard) => !!guard);
  await keepShownName(network, client);
  return { ...client, isConfigAcl: true, guardInfo: { ...guardInfo, isFalseGuard: undefined } };
};

/** The client is free again: its times go with its guard. */
export const endGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<void> => {
  await ensureWritable(network);
  const mac = formatDevMac(client.mac);
  demand(await deleteAccessCtrlByMac(network, mac, true));
  await change(
    network,
    mac,
    () => delGuard([mac], guardSn(network, client), [mac]),
    (guard) => !guard,
  );
};

/** The router knows a guarded client by a name of its own. */
export const renameGuarded = async (network: NetworkRecord, client: AclStaInfo, name: string): Promise<void> => {
  await ensureWritable(network);
  await renameClient(network, client.mac, name);
  if (!hasGuardService(network)) return;
  // Lists that came before the guards were read mark nobody.
  const isGuarded = client.isConfigAcl || (await readGuard(network, client.mac).catch(() => undefined));
  if (!isGuarded) return;
  demand(await callInTenant(network, () => setGuardAlias(formatDevMac(client.mac), guardSn(network, client), name)));
};

/** What holds for now: no Internet for some minutes, no limits at all, or (null) the usual ones. */
export type ForNow = { minutes: number } | 'unlimited' | null;

const MINUTES_A_DAY = 1440;

export const setForNow = async (network: NetworkRecord, client: AclStaInfo, now: ForNow): Promise<void> => {
  await ensureWritable(network);
  const mac = formatDevMac(client.mac);
  const hasRules = client.guardInfo?.ruleList?.some(({ type }) => type === 'single');
  if (!hasGuardService(network) || (!now && hasRules)) {
    const ask = now === 'unlimited' ? setAclOneKeyAllow(network, mac) : now && setAclOneKeyBlokenNet(network, mac, 0);
    demand(await (ask ?? endAclOneKey(network, mac)));
  }
  if (!hasGuardService(network)) return;
  const isUnlimited = now === 'unlimited';
  const minutes = isUnlimited || !now ? 0 : Math.min(now.minutes, MINUTES_A_DAY);
  await change(
    network,
    mac,
    () => setGuardOneKey(mac, guardSn(network, client), isUnlimited, minutes > 0, minutes),
    (guard) => !!guard?.pause === isUnlimited && !!guard?.disconnect === minutes > 0,
  );
};

type Ask = (mac: string, sn: string) => Promise<CloudResult>;

/** Changes what a guarded client may use. */
const changeUse = async (network: NetworkRecord, client: AclStaInfo, ask: Ask, isDone: Test) => {
  await ensureWritable(network);
  const mac = formatDevMac(client.mac);
  await change(network, mac, () => ask(mac, guardSn(network, client)), isDone);
};

/** A group of applications, by the router's name for it. */
export const allowApps = (network: NetworkRecord, client: AclStaInfo, app: string, isAllowed: boolean) =>
  changeUse(
    network,
    client,
    (mac, sn) => setGuardAppEnable(mac, sn, !isAllowed, app),
    (guard) => !!guard && !(guard.auditPolicy?.appFbtList ?? []).includes(app) === isAllowed,
  );

export const filterWebsites = (network: NetworkRecord, client: AclStaInfo, isOn: boolean) =>
  changeUse(
    network,
    client,
    (mac, sn) => setGuardUrlSwitch(mac, sn, isOn),
    (guard) => !!guard?.auditPolicy?.urlFbtEnable === isOn,
  );

export const blockWebsite = async (network: NetworkRecord, client: AclStaInfo, url: string, isBlocked: boolean) => {
  await changeUse(
    network,
    client,
    (mac, sn) => (isBlocked ? addWebsiteUrl(mac, sn, url, {}) : delWebsiteUrl(mac, sn, url)),
    (guard) => (guard?.auditPolicy?.urlFbtList ?? []).includes(url) === isBlocked,
  );
  // Without the filter it would stay open, and somebody else may just have switched that off.
  if (isBlocked) await filterWebsites(network, client, true);
};
