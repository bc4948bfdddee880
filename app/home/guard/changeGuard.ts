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
import { onlineRouterOf } from '../shared/onlineRouterOf';
import { guardSnOf, hasGuardService } from './guarded';

/** Whether the cloud has the change. `guard`: the client's limits as they are now, if it has any. */
type GuardCheck = (guard: CloudGuard | undefined) => boolean;

/** Returns a client's limits for children, or undefined if it has none. */
const readGuard = async (network: NetworkRecord, mac: string) => {
  const { list } = await atCloud(network, getGuardDetail);
  return demandList(list).find((guard) => sameMac(guard.mac, mac));
};

const changeGuard = (network: NetworkRecord, mac: string, send: () => Promise<CloudResult>, isDone: GuardCheck) =>
  changeAtCloud(network, send, async () => isDone(await readGuard(network, mac)));

/**
 * Changes what a guarded client may do. Throws if its guard has been removed: the cloud would start a new one without
 * the client's offline times.
 */
const changeLimits = async (
  network: NetworkRecord,
  client: AclStaInfo,
  send: () => Promise<CloudResult>,
  isDone: GuardCheck,
) => {
  const { mac, guardInfo } = client;
  // `isFalseGuard`: the client has offline times but no guard yet. This change starts one.
  if (!guardInfo?.isFalseGuard && !(await readGuard(network, mac))) throw new Error(I18n.t('guardKid.limitsGone'));
  await changeGuard(network, mac, send, isDone);
};

/** Saves the shown name if the client has none. While offline, it would otherwise be shown by its MAC address. */
const keepShownName = async (network: NetworkRecord, client: AclStaInfo) => {
  const name = clientName(client);
  if (sameMac(name, client.mac) || checkClientName(name)) return;
  // Another user may have named it since it was read.
  const { list } = await atCloud(network, () => getOfflineStaOui([formatDevMac(client.mac)]));
  if (!list?.[0]?.alias) await renameClient(network, client.mac, name);
};

/**
 * Starts the limits for a child's device, with none set yet, and returns the client as it is then. Keeps limits that
 * exist already.
 */
export const startGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<AclStaInfo> => {
  const { mac, guardInfo } = client;
  const { router, reason } = onlineRouterOf(network);
  if (!router) throw new Error(reason);
  // An answer without the new guard is no success.
  const send = async () => {
    const reply = await addGuard(formatDevMac(mac), router.serialNumber);
    return reply.success && !reply.data ? { success: false, msg: I18n.t('guardKid.notAdded') } : reply;
  };
  // Another user may have started the guard: keep those settings.
  if (!(await readGuard(network, mac))) await changeGuard(network, mac, send, (guard) => !!guard);
  // The client is guarded even without a name.
  await keepShownName(network, client).catch((error) => console.log('a guarded client has no name', error));
  return { ...client, isConfigAcl: true, guardInfo: { ...guardInfo, isFalseGuard: undefined } };
};

/** Ends the client's guard and deletes its offline times. */
export const endGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<void> => {
  const mac = formatDevMac(client.mac);
  await ensureSuccess(deleteAccessCtrlByMac(network, mac, true));
  await changeGuard(
    network,
    mac,
    () => delGuard([mac], guardSnOf(network, client), [mac]),
    (guard) => !guard,
  );
};

/** Renames the client in the cloud and in its guard on the router. */
export const renameGuarded = async (network: NetworkRecord, client: AclStaInfo, name: string): Promise<void> => {
  await renameClient(network, client.mac, name);
  if (!hasGuardService(network)) return;
  // Lists that were read before the guards don't mark guarded clients.
  const isGuarded = client.isConfigAcl || (await readGuard(network, client.mac).catch(() => undefined));
  if (!isGuarded) return;
  const sendName = () => setGuardAlias(formatDevMac(client.mac), guardSnOf(network, client), name);
  // The name can't be read back, so the check sends it again.
  await changeAtCloud(network, sendName, async () => (await atCloud(network, sendName)).success);
};

/** What holds for a while: no Internet for some minutes, no limits at all, or (null) the usual ones. */
export type TemporaryAccess = { minutes: number } | 'unlimited' | null;

const MINUTES_A_DAY = 1440;

/** Sets or ends a rule for today alone. Older routers have nothing else for it. */
const setRuleForToday = (network: NetworkRecord, mac: string, access: TemporaryAccess) => {
  if (access === 'unlimited') return setAclOneKeyAllow(network, mac);
  return access ? setAclOneKeyBlokenNet(network, mac, 0) : endAclOneKey(network, mac);
};

/**
 * Takes a child's device off the Internet for some minutes, lifts its limits for now, or lets the usual ones apply
 * again (`access` is null). Older routers can only do so with a rule for today.
 */
export const setTemporaryAccess = async (
  network: NetworkRecord,
  client: AclStaInfo,
  access: TemporaryAccess,
): Promise<void> => {
  const mac = formatDevMac(client.mac);
  const isRouterOld = !hasGuardService(network);
  const hasRuleForToday = client.guardInfo?.ruleList?.some(({ type }) => type === 'single');
  // At a newer router, too, a rule for today would keep the usual limits from applying again.
  const mustEndRule = !access && hasRuleForToday;
  if (isRouterOld || mustEndRule) await ensureSuccess(setRuleForToday(network, mac, access));
  if (isRouterOld) return;
  const isUnlimited = access === 'unlimited';
  const minutes = isUnlimited || !access ? 0 : Math.min(access.minutes, MINUTES_A_DAY);
  await changeLimits(
    network,
    client,
    () => setGuardOneKey(mac, guardSnOf(network, client), isUnlimited, minutes > 0, minutes),
    (guard) => !!guard?.pause === isUnlimited && !!guard?.disconnect === minutes > 0,
  );
};

type GuardRequest = (mac: string, sn: string) => Promise<CloudResult>;

const changePermissions = (network: NetworkRecord, client: AclStaInfo, send: GuardRequest, isDone: GuardCheck) =>
  changeLimits(network, client, () => send(formatDevMac(client.mac), guardSnOf(network, client)), isDone);

/** Allows or blocks a kind of applications for a client. `app`: the router's name for it. */
export const allowApps = (network: NetworkRecord, client: AclStaInfo, app: string, isAllowed: boolean) =>
  changePermissions(
    network,
    client,
    (mac, sn) => setGuardAppEnable(mac, sn, !isAllowed, app),
    (guard) => !!guard && !(guard.auditPolicy?.appFbtList ?? []).includes(app) === isAllowed,
  );

/** Switches a client's website filter on or off. */
export const filterWebsites = (network: NetworkRecord, client: AclStaInfo, isOn: boolean) =>
  changePermissions(
    network,
    client,
    (mac, sn) => setGuardUrlSwitch(mac, sn, isOn),
    (guard) => !!guard?.auditPolicy?.urlFbtEnable === isOn,
  );

/** Blocks a website for a client, or allows it again. */
export const blockWebsite = async (network: NetworkRecord, client: AclStaInfo, url: string, isBlocked: boolean) => {
  await changePermissions(
    network,
    client,
    (mac, sn) => (isBlocked ? addWebsiteUrl(mac, sn, url, {}) : delWebsiteUrl(mac, sn, url)),
    (guard) => (guard?.auditPolicy?.urlFbtList ?? []).includes(url) === isBlocked,
  );
  // Websites are only blocked while the filter is on. Another user may just have switched it off.
  if (isBlocked) await filterWebsites(network, client, true);
};
