import { ensureSuccess } from '#/core/changes/ensureSuccess';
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
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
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
import { onlineRouter } from '../shared/onlineRouter';
import { guardSn, hasGuardService } from './guarded';

type Test = (guard: CloudGuard | undefined) => boolean;

/** The client's guard as it is now. */
const readGuard = async (network: NetworkRecord, mac: string) => {
  const { list } = await atCloud(network, getGuardDetail);
  return demandList(list).find((guard) => sameMac(guard.mac, mac));
};

const change = (network: NetworkRecord, mac: string, ask: () => Promise<CloudResult>, isDone: Test) =>
  changeAtCloud(network, ask, async () => isDone(await readGuard(network, mac)));

/** The same for what a client may do, unless somebody has ended its guard: the cloud would begin a new one, without its times. */
const changeLimits = async (
  network: NetworkRecord,
  client: AclStaInfo,
  ask: () => Promise<CloudResult>,
  isDone: Test,
) => {
  const { mac, guardInfo } = client;
  // One that only has times gets its guard with the first change.
  if (!guardInfo?.isFalseGuard && !(await readGuard(network, mac))) throw new Error(I18n.t('guardKid.limitsGone'));
  await change(network, mac, ask, isDone);
};

/** A client is known by its address alone while it is away, unless somebody has named it. */
const keepShownName = async (network: NetworkRecord, client: AclStaInfo) => {
  const name = clientName(client);
  if (sameMac(name, client.mac) || checkClientName(name)) return;
  // Somebody may have done so since the client was read.
  const { list } = await atCloud(network, () => getOfflineStaOui([formatDevMac(client.mac)]));
  if (!list?.[0]?.alias) await renameClient(network, client.mac, name);
};

/** Gives the client as it is then. */
export const startGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<AclStaInfo> => {
  const { mac, guardInfo } = client;
  const { router, reason } = onlineRouter(network);
  if (!router) throw new Error(reason);
  // Without the new guard in it the answer says nothing.
  const ask = async () => {
    const reply = await addGuard(formatDevMac(mac), router.serialNumber);
    return reply.success && !reply.data ? { success: false, msg: I18n.t('guardKid.notAdded') } : reply;
  };
  // Somebody else may have begun: what he has set stays.
  if (!(await readGuard(network, mac))) await change(network, mac, ask, (guard) => !!guard);
  // It is guarded all the same.
  await keepShownName(network, client).catch((error) => console.log('a guarded client has no name', error));
  return { ...client, isConfigAcl: true, guardInfo: { ...guardInfo, isFalseGuard: undefined } };
};

/** The client is free again: its times go with its guard. */
export const endGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<void> => {
  const mac = formatDevMac(client.mac);
  await ensureSuccess(deleteAccessCtrlByMac(network, mac, true));
  await change(
    network,
    mac,
    () => delGuard([mac], guardSn(network, client), [mac]),
    (guard) => !guard,
  );
};

/** The router knows a guarded client by a name of its own. */
export const renameGuarded = async (network: NetworkRecord, client: AclStaInfo, name: string): Promise<void> => {
  await renameClient(network, client.mac, name);
  if (!hasGuardService(network)) return;
  // Lists that came before the guards were read mark nobody.
  const isGuarded = client.isConfigAcl || (await readGuard(network, client.mac).catch(() => undefined));
  if (!isGuarded) return;
  const tell = () => setGuardAlias(formatDevMac(client.mac), guardSn(network, client), name);
  // The cloud doesn't say what the router calls it. Told twice is as good as once.
  await changeAtCloud(network, tell, async () => (await atCloud(network, tell)).success);
};

/** What holds for now: no Internet for some minutes, no limits at all, or (null) the usual ones. */
export type ForNow = { minutes: number } | 'unlimited' | null;

const MINUTES_A_DAY = 1440;

export const setForNow = async (network: NetworkRecord, client: AclStaInfo, now: ForNow): Promise<void> => {
  const mac = formatDevMac(client.mac);
  const hasRules = client.guardInfo?.ruleList?.some(({ type }) => type === 'single');
  if (!hasGuardService(network) || (!now && hasRules)) {
    const ask = now === 'unlimited' ? setAclOneKeyAllow(network, mac) : now && setAclOneKeyBlokenNet(network, mac, 0);
    await ensureSuccess(ask || endAclOneKey(network, mac));
  }
  if (!hasGuardService(network)) return;
  const isUnlimited = now === 'unlimited';
  const minutes = isUnlimited || !now ? 0 : Math.min(now.minutes, MINUTES_A_DAY);
  await changeLimits(
    network,
    client,
    () => setGuardOneKey(mac, guardSn(network, client), isUnlimited, minutes > 0, minutes),
    (guard) => !!guard?.pause === isUnlimited && !!guard?.disconnect === minutes > 0,
  );
};

type Ask = (mac: string, sn: string) => Promise<CloudResult>;

/** Changes what a guarded client may use. */
const changeUse = (network: NetworkRecord, client: AclStaInfo, ask: Ask, isDone: Test) =>
  changeLimits(network, client, () => ask(formatDevMac(client.mac), guardSn(network, client)), isDone);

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
