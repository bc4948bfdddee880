import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { type StopFlag, withTimeout } from '#/core/helpers/time';
import { settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { decipher } from '#/core/textCipher';
import { type CloudNetwork, type CloudRequest, cloudCall, failed, route } from '#/services/cloud/cloudCall';
import type { CloudDevice } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import { checkAppTunnel, createDeviceTunnel, dropTunnel, settleTunnel, type Tunnel } from '#/services/cloud/tunnels';
import { isRefusal } from '#/services/device/DeviceError';
import { encipherDevicePassword, kestroLoginDev } from '#/services/device/login';

/** A tunnel to a device's web API, for a phone that isn't on the device's network. */
export type TunnelInfo = Tunnel & {
  weburl: string;
  /** The device's session; empty when it refused the stored password and the user may log in himself. */
  kestroSid: string;
  needSelfLogin?: boolean;
};

type Entry = { serialNumber: string; tunnelInfo?: TunnelInfo } & Partial<CloudDevice>;

/** The web tunnels of the current network. They live as long as the application runs. */
export type DeviceTunnelInfo = CloudNetwork & { webTunnel: Entry[] };

export type Opened = { code: number; msg: string; deviceTunnelInfo?: DeviceTunnelInfo };

/** The network's main devices. */
export const getNetworkMasters = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ deviceList: CloudDevice[]; masterCount: number }> => ({
    method: 'GET',
    route: route`/service/api/ovra/device/masters?group_id=${nimboGroupId}&access_token=`,
  }),
  (reply) => ({
    ...reply,
    success: reply.code === 0,
    onlineDeviceList: (reply.deviceList ?? []).filter(({ onlineStatus }) => onlineStatus === 'ON'),
  }),
);

export const storedTunnels = () => {
  const record = store.getState().app.webTunnel as Partial<DeviceTunnelInfo> | undefined;
  return record?.webTunnel ? (record as DeviceTunnelInfo) : undefined;
};

const keep = (record: DeviceTunnelInfo) => store.dispatch(appActions.setWebTunnel(record));

const close = (network: CloudNetwork, tunnel: Tunnel | undefined) => {
  if (tunnel) dropTunnel(tunnel.tunnelId, network);
};

const report = (network: CloudNetwork, isSuccess: boolean, reason: string, sn: string) =>
  trackEvent(
    eventRecords.evWebTunnelCreate,
    { isSuccess, logId: 0, groupId: network.nimboGroupId, reason, sn },
    { network, fromNimbo: true },
  );

export const reportTunnelFailure = (network: CloudNetwork, sn: string, msg: string) => report(network, false, msg, sn);

/** Closes every stored web tunnel. */
export const destroyMasterDeviceWebTunnel = async (): Promise<void> => {
  const record = storedTunnels();
  if (!record) return;
  for (const { tunnelInfo } of record.webTunnel) close(record, tunnelInfo);
  store.dispatch(appActions.delWebTunnel());
};

/** Opens a tunnel to the device's web service. `code`: whether it is open. */
export const openHttpsTunnel = async (
  sn: string,
  stopFlag: StopFlag,
  network?: CloudNetwork,
): Promise<{ code: boolean; msg: string; data?: Tunnel }> => {
  let id: string;
  try {
    ({ id } = await createDeviceTunnel(sn, 'HTTPS', undefined, network));
  } catch (error) {
    return { code: false, msg: failed(error).msg };
  }
  const { isReady, msg, data } = await settleTunnel(sn, id, 60000, 40, stopFlag, network);
  return isReady ? { code: true, msg, data } : { code: false, msg };
};

/** When each password was refused. It is tried again later, because a device may get its new password after the cloud. */
const refusals = new Map<string, number>();
/** Tries of a wrong password that are this far apart don't lock the administrator out. */
const PASSWORD_RETRY_DELAY_MS = 5 * 60000;

const isRefused = (attempt: string) => Date.now() - (refusals.get(attempt) ?? 0) < PASSWORD_RETRY_DELAY_MS;

/** Returns the key in `refusals`. It contains the plain password, because the enciphered one differs each time. */
const attemptOf = (sn: string, webPwd: string) => {
  try {
    return `${sn} ${decipher(webPwd, settings.deviceKey)}`;
  } catch {
    return `${sn} ${webPwd}`;
  }
};

/**
 * Logs in to a device through an open tunnel, with the first of the enciphered passwords that it hasn't refused before: each
 * further wrong password could lock the administrator out. If none is left, the session is empty if the user may log in himself,
 * else it throws.
 */
const logIn = async (
  sn: string,
  tunnel: Tunnel,
  passwords: (string | undefined)[],
  allowSelfLogin: boolean,
  limit: number,
  weburl = `${(tunnel.remoteService || 'http').toLowerCase()}://${tunnel.ip}:${tunnel.port}`,
): Promise<TunnelInfo> => {
  const webPwd = passwords.find((one) => one && !isRefused(attemptOf(sn, one)));
  if (webPwd) {
    const stopFlag = { stop: false };
    const login = kestroLoginDev(weburl, DEVICE_ADMIN_USER, webPwd, 5, stopFlag, true, true).catch((error) => {
      // Some devices refuse a password with an error that says how many tries are left.
      if (isRefusal(error) && error.kind === 'session') return '';
      throw error;
    });
    const kestroSid = await withTimeout(login, limit, stopFlag);
    if (kestroSid) return { ...tunnel, weburl, kestroSid, webPwd, needSelfLogin: false };
    refusals.set(attemptOf(sn, webPwd), Date.now());
  }
  if (!allowSelfLogin) throw new Error(I18n.t('kestroCommon.invalidPassword'));
  return { ...tunnel, weburl, kestroSid: '', needSelfLogin: true };
};

export const openDeviceWebTunnel = async (
  network: CloudNetwork,
  sn: string,
  allowSelfLogin = false,
): Promise<{ code: number; msg: string; tunnelInfo?: TunnelInfo }> => {
  const { nimboAuth } = store.getState().app;
  const { msg, data } = await openHttpsTunnel(sn, { stop: false }, network);
  if (!data) return { code: -1, msg };
  try {
    const tunnelInfo = await logIn(sn, data, [data.webPwd], allowSelfLogin, 10000);
    if (!isCurrentLogin(nimboAuth)) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
    return { code: 0, msg: '', tunnelInfo };
  } catch (error) {
    const reason = failed(error).msg;
    console.log(`no login to ${sn} through its tunnel:`, reason);
    close(network, data);
    return { code: -1, msg: reason };
  }
};

/** Logs in again through a tunnel that is still open, at its current address. Returns {} if the tunnel no longer works. */
export const reloginThroughTunnel = async (
  { tunnelId, webPwd, weburl }: TunnelInfo,
  sn: string,
  allowSelfLogin = false,
  network?: CloudNetwork,
): Promise<Partial<TunnelInfo>> => {
  const { data } = await checkAppTunnel(sn, tunnelId, network);
  if (!data) return {};
  try {
    const known = data.ip && data.port ? undefined : weburl;
    return await logIn(sn, data, [data.webPwd, webPwd], allowSelfLogin, 8000, known);
  } catch (error) {
    console.log(`no login to ${sn} through its stored tunnel:`, failed(error).msg);
    return {};
  }
};

/** Returns the entry with a new session, or undefined if its tunnel no longer works. */
const renewed = async (network: CloudNetwork, entry: Entry, allowSelfLogin: boolean): Promise<Entry | undefined> => {
  if (!entry.tunnelInfo) return undefined;
  const { tunnelInfo, serialNumber } = entry;
  const fresh = await reloginThroughTunnel(tunnelInfo, serialNumber, allowSelfLogin, network);
  return fresh.kestroSid === undefined ? undefined : { ...entry, tunnelInfo: { ...tunnelInfo, ...fresh } };
};

/**
 * Replaces the network's stored entries. Reads them again, because others may have been added during the logins. Returns false if
 * the network no longer has any.
 */
const replaceEntries = ({ nimboGroupId }: CloudNetwork, next: (entry: Entry) => Entry | undefined): boolean => {
  const now = storedTunnels();
  if (now?.nimboGroupId !== nimboGroupId || !now) return false;
  keep({ ...now, webTunnel: now.webTunnel.flatMap((entry) => next(entry) ?? []) });
  return true;
};

/** Stores the session and the password of the user's own login with the tunnel. */
export const keepSelfLogin = (network: CloudNetwork, sn: string, kestroSid: string, password: string): void => {
  refusals.delete(`${sn} ${password}`);
  const login = { kestroSid, webPwd: encipherDevicePassword(password), needSelfLogin: false };
  replaceEntries(network, (entry) =>
    entry.tunnelInfo && entry.serialNumber === sn ? { ...entry, tunnelInfo: { ...entry.tunnelInfo, ...login } } : entry,
  );
};

/** Whether all tunnels still work. Closes only those that don't, because a tool may be using another one. */
const allWork = async (network: CloudNetwork, entries: Entry[], allowSelfLogin: boolean): Promise<boolean> => {
  const next = new Map<string, Entry | undefined>();
  for (const entry of entries) next.set(entry.serialNumber, await renewed(network, entry, allowSelfLogin));
  const failed = entries.filter(({ serialNumber }) => !next.get(serialNumber));
  // The user is about to type the password for this tunnel.
  const isWaiting = ({ tunnelInfo }: Entry) => !allowSelfLogin && !!tunnelInfo?.needSelfLogin;
  for (const entry of failed.filter(isWaiting)) next.set(entry.serialNumber, entry);
  // An entry that has changed meanwhile has a newer session, such as from the user's own login.
  const replaced = (old: Entry) => (entries.includes(old) ? next.get(old.serialNumber) : old);
  // The user may have opened another network meanwhile, which has closed these tunnels.
  if (!replaceEntries(network, replaced)) return false;
  for (const entry of failed) if (!isWaiting(entry)) close(network, entry.tunnelInfo);
  return entries.length > 0 && !failed.length;
};

/** The same for one device. `entries`: the device's own. */
const oneWorks = async (network: CloudNetwork, entries: Entry[], allowSelfLogin: boolean): Promise<boolean> => {
  const [entry] = entries;
  if (!entry) return false;
  const next = entries.length === 1 ? await renewed(network, entry, allowSelfLogin) : undefined;
  if (!next) for (const { tunnelInfo } of entries) close(network, tunnelInfo);
  return replaceEntries(network, (old) => (old.serialNumber === entry.serialNumber ? next : old)) && !!next;
};

/** Whether the stored tunnels of the network, or of the device `sn`, still work. Logs in again through each. */
export const checkStoredWebTunnel = async (
  network: CloudNetwork,
  sn?: string,
  allowSelfLogin = false,
): Promise<boolean> => {
  const record = storedTunnels();
  if (record?.nimboGroupId !== network.nimboGroupId || !record) {
    void destroyMasterDeviceWebTunnel();
    return false;
  }
  if (!sn) return allWork(network, record.webTunnel, allowSelfLogin);
  const ofDevice = record.webTunnel.filter(({ serialNumber }) => serialNumber === sn);
  return oneWorks(network, ofDevice, allowSelfLogin);
};

export const logReuse = ({ nimboGroupId, webTunnel }: DeviceTunnelInfo) =>
  console.log('web tunnels used again', nimboGroupId, webTunnel.map(({ serialNumber }) => serialNumber).join());

/** Stores new tunnels. Closes those to devices that already have one. Returns all tunnels of the network. */
const storeTunnels = (network: CloudNetwork, entries: Entry[]): DeviceTunnelInfo => {
  const { lnid, nimboGroupId, tenantId } = network;
  if (storedTunnels()?.nimboGroupId !== nimboGroupId) void destroyMasterDeviceWebTunnel();
  const known = storedTunnels()?.webTunnel ?? [];
  const isKnown = (entry: Entry) => known.some(({ serialNumber }) => serialNumber === entry.serialNumber);
  for (const { tunnelInfo } of entries.filter(isKnown)) close(network, tunnelInfo);
  const webTunnel = [...known, ...entries.filter((entry) => !isKnown(entry))];
  const record = { lnid, nimboGroupId, tenantId, webTunnel };
  keep(record);
  return record;
};

const openOne = async (network: CloudNetwork, sn: string, allowSelfLogin: boolean): Promise<Opened> => {
  const { lnid, nimboGroupId } = network;
  const { code, msg, tunnelInfo } = await openDeviceWebTunnel(network, sn, allowSelfLogin);
  if (!tunnelInfo) {
    reportTunnelFailure(network, sn, msg);
    return { code, msg };
  }
  report(network, true, '成功', sn);
  const webTunnel = storeTunnels(network, [{ serialNumber: sn, tunnelInfo }]).webTunnel.filter(
    ({ serialNumber }) => serialNumber === sn,
  );
  return { code: 0, msg: '', deviceTunnelInfo: { lnid, nimboGroupId, webTunnel } };
};

const openAll = async (network: CloudNetwork, allowSelfLogin: boolean): Promise<Opened> => {
  const none = (key: string): Opened => {
    const msg = I18n.t(key);
    console.log('no web tunnel:', msg);
    report(network, false, msg, '');
    return { code: -1, msg };
  };
  const reply = await callInTenant(network, () => getNetworkMasters(network));
  if (!reply.success) return none('utils.noPrimaryDev');
  const { onlineDeviceList: masters = [], masterCount } = reply;
  if ((masterCount ?? masters.length) <= 0) return none('utils.noPrimaryDev');
  if (!masters.length) return none('utils.noOnlineDev');

  const webTunnel: Entry[] = [];
  for (const master of masters) {
    const { msg, tunnelInfo } = await openDeviceWebTunnel(network, master.serialNumber, allowSelfLogin);
    if (!tunnelInfo) reportTunnelFailure(network, master.serialNumber, msg);
    webTunnel.push({ ...master, tunnelInfo });
  }
  const current = storedTunnels();
  const isOtherInUse = !!current && current.nimboGroupId !== network.nimboGroupId;
  if (isOtherInUse || !webTunnel.every(({ tunnelInfo }) => tunnelInfo)) {
    console.log('a main device could not be reached, or another network is in use: closing the tunnels');
    for (const { tunnelInfo } of webTunnel) close(network, tunnelInfo);
    return { code: -1, msg: I18n.t('utils.noOnlineDev') };
  }
  report(network, true, '成功', '');
  return { code: 0, msg: '', deviceTunnelInfo: storeTunnels(network, webTunnel) };
};

/**
 * Opens the web tunnel to the device `sn`, or to all main devices that are online, and logs in. Open tunnels are used again.
 * With `allowSelfLogin`, a device that refuses the stored password counts as reached: the user then logs in himself. Enters the
 * network's tenant itself.
 */
export const createMasterDeviceWebTunnel = async (
  network: CloudNetwork,
  sn?: string,
  allowSelfLogin = false,
): Promise<Opened> => {
  const record = (await checkStoredWebTunnel(network, sn, allowSelfLogin)) && storedTunnels();
  if (!record) return sn ? openOne(network, sn, allowSelfLogin) : openAll(network, allowSelfLogin);
  logReuse(record);
  if (!sn) return { code: 0, msg: '', deviceTunnelInfo: { ...record } };
  const entry = record.webTunnel.find(({ serialNumber }) => serialNumber === sn);
  if (!entry) return { code: -1, msg: I18n.t('utils.cannotGetTunnelInfo') };
  const { lnid, nimboGroupId } = network;
  return { code: 0, msg: '', deviceTunnelInfo: { lnid, nimboGroupId, webTunnel: [{ ...entry }] } };
};
