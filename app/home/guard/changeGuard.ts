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
import { guardSn, hasGuardService } from './guarded';

type Test = (guard: CloudGuard | undefined) => boolean;

const readGuard = async (network: NetworkRecord, mac: string) => {
  const { list } = await atCloud(network, getGuardDetail);
  return demandList(list).find((guard) => sameMac(guard.mac, mac));
};

const change = (network: NetworkRecord, mac: string, ask: () => Promise<CloudResult>, isDone: Test) =>
  changeAtCloud(network, ask, async () => isDone(await readGuard(network, mac)));

/**
 * Changes what a guarded client may do. Throws if its guard has been removed: the cloud would start a new one without the
 * client's offline times.
 */
const changeLimits = async (
  network: NetworkRecord,
  client: AclStaInfo,
  ask: () => Promise<CloudResult>,
  isDone: Test,
) => {
  const { mac, guardInfo } = client;
  // `isFalseGuard`: the client has offline times but no guard yet. This change starts one.
  if (!guardInfo?.isFalseGuard && !(await readGuard(network, mac))) throw new Error(I18n.t('guardKid.limitsGone'));
  await change(network, mac, ask, isDone);
};

/** Saves the shown name if the client has none. While offline, it would otherwise be shown by its MAC address. */
const keepShownName = async (network: NetworkRecord, client: AclStaInfo) => {
  const name = clientName(client);
  if (sameMac(name, client.mac) || checkClientName(name)) return;
  // Another user may have named it since it was read.
  const { list } = await atCloud(network, () => getOfflineStaOui([formatDevMac(client.mac)]));
  if (!list?.[0]?.alias) await renameClient(network, client.mac, name);
};

/** Returns the client with its guard. */
export const startGuard = async (network: NetworkRecord, client: AclStaInfo): Promise<AclStaInfo> => {
  const { mac, guardInfo } = client;
  const { router, reason } = onlineRouterOf(network);
  if (!router) throw new Error(reason);
  // An answer without the new guard is no success.
  const ask = async () => {
    const reply = await addGuard(formatDevMac(mac), router.serialNumber);
    return reply.success && !reply.data ? { success: false, msg: I18n.t('guardKid.notAdded') } : reply;
  };
  // Another user may have started the guard: keep those settings.
  if (!(await readGuard(network, mac))) await change(network, mac, ask, (guard) => !!guard);
  // The client is guarded even without a name.
  await keepShownName(network, client).catch((error) => console.log('a guarded client has no name', error));
  return { ...client, isConfigAcl: true, guardInfo: { ...guardInfo, isFalseGuard: undefined } };
};

/** Ends the client's guard and deletes its offline times. */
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

/** Renames the client in the cloud and in its guard on the router. */
export const renameGuarded = async (network: NetworkRecord, client: AclStaInfo, name: string): Promise<void> => {
  await renameClient(network, client.mac, name);
  if (!hasGuardService(network)) return;
  // Lists that were read before the guards don't mark guarded clients.
  const isGuarded = client.isConfigAcl || (await readGuard(network, client.mac).catch(() => undefined));
  if (!isGuarded) return;
  const tell = () => setGuardAlias(formatDevMac(client.mac), guardSn(network, client), name);
  // The name can't be read back, so the check sends it again.
  await changeAtCloud(network, tell, async () => (await atCloud(network, tell)).success);
};

/** What holds for now: no Internet for some minutes, no limits at all, or (null) the usual ones. */
export type ForNow = { minutes: number } | 'unlimited' | null;

const MINUTES_A_DAY = 1440;

export const setForNow = async (network: NetworkRecord, client: AclStaInfo, current: ForNow): Promise<void> => {
  const mac = formatDevMac(client.mac);
  const hasRules = client.guardInfo?.ruleList?.some(({ type }) => type === 'single');
  if (!hasGuardService(network) || (!current && hasRules)) {
    const ask =
      current === 'unlimited' ? setAclOneKeyAllow(network, mac) : current && setAclOneKeyBlokenNet(network, mac, 0);
    await ensureSuccess(ask || endAclOneKey(network, mac));
  }
  if (!hasGuardService(network)) return;
  const isUnlimited = current === 'unlimited';
  const minutes = isUnlimited || !current ? 0 : Math.min(current.minutes, MINUTES_A_DAY);
  await changeLimits(
    network,
    client,
    () => setGuardOneKey(mac, guardSn(network, client), isUnlimited, minutes > 0, minutes),
    (guard) => !!guard?.pause === isUnlimited && !!guard?.disconnect === minutes > 0,
  );
};

type Ask = (mac: string, sn: string) => Promise<CloudResult>;

const changeUse = (network: NetworkRecord, client: AclStaInfo, ask: Ask, isDone: Test) =>
  changeLimits(network, client, () => ask(formatDevMac(client.mac), guardSn(network, client)), isDone);

/** `app`: the router's name for a group of applications. */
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
  // Websites are only blocked while the filter is on. Another user may just have switched it off.
  if (isBlocked) await filterWebsites(network, client, true);
};
