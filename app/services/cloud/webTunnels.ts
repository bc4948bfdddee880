import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { inTurn } from '#/core/helpers/inTurn';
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

/** A device, and the tunnel to it. */
type TunnelEntry = { serialNumber: string; tunnelInfo: TunnelInfo };

/** The web tunnels of the current network. They live as long as the application runs. */
export type DeviceTunnelInfo = CloudNetwork & { webTunnel: TunnelEntry[] };

export type TunnelResult = { code: number; msg: string; deviceTunnelInfo?: DeviceTunnelInfo };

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

const storeRecord = (record: DeviceTunnelInfo) => store.dispatch(appActions.setWebTunnel(record));

const closeTunnel = (network: CloudNetwork, tunnel: Tunnel | undefined) => {
  if (tunnel) dropTunnel(tunnel.tunnelId, network);
};

/** The reason that usage reports give for an open tunnel: "success". */
const SUCCESS = '成功';

const reportTunnel = (network: CloudNetwork, isSuccess: boolean, reason: string, sn: string) =>
  trackEvent(
    eventRecords.evWebTunnelCreate,
    { isSuccess, logId: 0, groupId: network.nimboGroupId, reason, sn },
    { network, fromNimbo: true },
  );

export const reportTunnelFailure = (network: CloudNetwork, sn: string, msg: string) =>
  reportTunnel(network, false, msg, sn);

/** Closes every stored web tunnel. */
export const destroyMasterDeviceWebTunnel = async (): Promise<void> => {
  const record = storedTunnels();
  if (!record) return;
  for (const { tunnelInfo } of record.webTunnel) closeTunnel(record, tunnelInfo);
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

/**
 * When each password was refused. It is tried again later, because a device may get its new password after the cloud.
 */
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
 * Returns the enciphered password to try, or undefined if the device has refused all of them lately. One that was never
 * refused comes first: the user's own is right as long as the cloud's hasn't changed.
 */
const choosePassword = (sn: string, passwords: (string | undefined)[]) => {
  const knownPasswords = passwords.flatMap((password) => password || []);
  const newPassword = knownPasswords.find((password) => !refusals.has(attemptOf(sn, password)));
  return newPassword ?? knownPasswords.find((password) => !isRefused(attemptOf(sn, password)));
};

/**
 * Signs in to a device through an open connection of the cloud (`tunnel`). Tries only one of the enciphered passwords,
 * because each further wrong one could lock the administrator out. Throws if that one is wrong, or if the device has
 * refused all of them lately. With `allowSelfLogin`, returns an empty session then: the user can sign in himself.
 */
const logIn = async (
  sn: string,
  tunnel: Tunnel,
  passwords: (string | undefined)[],
  allowSelfLogin: boolean,
  timeoutMs: number,
  weburl = `${(tunnel.remoteService || 'http').toLowerCase()}://${tunnel.ip}:${tunnel.port}`,
): Promise<TunnelInfo> => {
  const webPwd = choosePassword(sn, passwords);
  if (webPwd) {
    const stopFlag = { stop: false };
    const login = kestroLoginDev(weburl, DEVICE_ADMIN_USER, webPwd, 5, stopFlag, true, true).catch((error) => {
      // Some devices refuse a password with an error that says how many tries are left.
      if (isRefusal(error) && error.kind === 'session') return '';
      throw error;
    });
    const kestroSid = await withTimeout(login, timeoutMs, stopFlag);
    if (kestroSid) {
      refusals.delete(attemptOf(sn, webPwd));
      return { ...tunnel, weburl, kestroSid, webPwd, needSelfLogin: false };
    }
    refusals.set(attemptOf(sn, webPwd), Date.now());
  }
  if (!allowSelfLogin) throw new Error(I18n.t('kestroCommon.invalidPassword'));
  return { ...tunnel, weburl, kestroSid: '', needSelfLogin: true };
};

/**
 * Opens a connection through the cloud to a device's web pages ("tunnel"), and signs in there. Closes it if the login
 * fails. `allowSelfLogin`: if no password is right, the user can sign in himself. Never throws: `code` is 0 if all went
 * well.
 */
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
    closeTunnel(network, data);
    return { code: -1, msg: reason };
  }
};

/**
 * Signs in to a device again through a connection of the cloud that is still open ("tunnel"). Returns {} if that no
 * longer works. `allowSelfLogin`: if no password is right, the user can sign in himself.
 */
export const reloginThroughTunnel = async (
  { tunnelId, webPwd, weburl }: TunnelInfo,
  sn: string,
  allowSelfLogin = false,
  network?: CloudNetwork,
): Promise<Partial<TunnelInfo>> => {
  const { data } = await checkAppTunnel(sn, tunnelId, network);
  if (!data) return {};
  try {
    const oldAddress = data.ip && data.port ? undefined : weburl;
    return await logIn(sn, data, [data.webPwd, webPwd], allowSelfLogin, 8000, oldAddress);
  } catch (error) {
    console.log(`no login to ${sn} through its stored tunnel:`, failed(error).msg);
    return {};
  }
};

/** Returns the stored tunnels, or undefined if the user has signed out or gone on to another network. */
const recordOf = ({ nimboGroupId }: CloudNetwork) => {
  const record = storedTunnels();
  return record?.nimboGroupId === nimboGroupId ? record : undefined;
};

const tunnelOf = (network: CloudNetwork, sn: string) =>
  recordOf(network)?.webTunnel.find(({ serialNumber }) => serialNumber === sn)?.tunnelInfo;

/** Stores the tunnel in place of the device's present one. Without `tunnelInfo`, only removes that one. */
const storeTunnel = (record: DeviceTunnelInfo, sn: string, tunnelInfo?: TunnelInfo): void => {
  const otherEntries = record.webTunnel.filter(({ serialNumber }) => serialNumber !== sn);
  const newEntries = tunnelInfo ? [{ serialNumber: sn, tunnelInfo }] : [];
  storeRecord({ ...record, webTunnel: [...otherEntries, ...newEntries] });
};

/** Stores the session and the password of the user's own login with the tunnel. */
export const keepSelfLogin = (network: CloudNetwork, sn: string, kestroSid: string, password: string): void => {
  refusals.delete(`${sn} ${password}`);
  const [record, tunnelInfo] = [recordOf(network), tunnelOf(network, sn)];
  const webPwd = encipherDevicePassword(password);
  if (record && tunnelInfo) storeTunnel(record, sn, { ...tunnelInfo, kestroSid, webPwd, needSelfLogin: false });
};

/**
 * Signs in again through the device's stored tunnel, and returns whether that works. Otherwise closes and removes the
 * tunnel.
 */
const renewTunnel = async (network: CloudNetwork, sn: string, allowSelfLogin: boolean): Promise<boolean> => {
  const tunnelInfo = tunnelOf(network, sn);
  if (!tunnelInfo) return false;
  const newFields = await reloginThroughTunnel(tunnelInfo, sn, allowSelfLogin, network);
  const record = recordOf(network);
  if (!record) return false;
  const isOpen = newFields.kestroSid !== undefined;
  console.log(`stored web tunnel of ${sn}`, isOpen ? 'used again' : 'closed');
  if (!isOpen) closeTunnel(network, tunnelInfo);
  storeTunnel(record, sn, isOpen ? { ...tunnelInfo, ...newFields } : undefined);
  return isOpen;
};

/**
 * Returns whether the stored connections through the cloud to the network's devices ("tunnels") all still work. With
 * `sn`, checks only that to this device. Signs in again through each to find out, and closes those that don't work. If
 * the stored tunnels are another network's, closes them all. `allowSelfLogin`: a tunnel also works if the user has to
 * sign in himself.
 */
export const checkStoredWebTunnel = async (
  network: CloudNetwork,
  sn?: string,
  allowSelfLogin = false,
): Promise<boolean> => {
  const record = recordOf(network);
  if (!record) {
    void destroyMasterDeviceWebTunnel();
    return false;
  }
  const sns = sn ? [sn] : record.webTunnel.map(({ serialNumber }) => serialNumber);
  const areOpen: boolean[] = [];
  for (const deviceSn of sns) areOpen.push(await renewTunnel(network, deviceSn, allowSelfLogin));
  return areOpen.length > 0 && areOpen.every(Boolean);
};

/** Returns the tunnel to a device: the stored one if it still works, otherwise a new one. */
const openForDevice = async (network: CloudNetwork, sn: string, allowSelfLogin: boolean): Promise<TunnelResult> => {
  if (!(await renewTunnel(network, sn, allowSelfLogin))) {
    const { code, msg, tunnelInfo: newTunnel } = await openDeviceWebTunnel(network, sn, allowSelfLogin);
    if (!newTunnel) {
      reportTunnelFailure(network, sn, msg);
      return { code, msg };
    }
    reportTunnel(network, true, SUCCESS, sn);
    const record = recordOf(network);
    if (record) storeTunnel(record, sn, newTunnel);
    else closeTunnel(network, newTunnel);
  }
  // Missing if the user has gone on to another network meanwhile.
  const tunnelInfo = tunnelOf(network, sn);
  if (!tunnelInfo) return { code: -1, msg: I18n.t('utils.TunnelNoUse') };
  const { lnid, nimboGroupId } = network;
  return { code: 0, msg: '', deviceTunnelInfo: { lnid, nimboGroupId, webTunnel: [{ serialNumber: sn, tunnelInfo }] } };
};

/** Visits to the same device wait for each other: a tool may need the tunnel that the network's page is opening. */
const openInTurn = (network: CloudNetwork, sn: string, allowSelfLogin: boolean) =>
  inTurn(`web tunnel ${sn}`, () => openForDevice(network, sn, allowSelfLogin));

/** Serial numbers of the devices that tools have asked for. */
const snsOfTools = new Set<string>();

/**
 * Opens tunnels to all main devices of the network that are online. If one can't be reached, fails and closes the
 * others, except those that tools use.
 */
const openForMainDevices = async (network: CloudNetwork, allowSelfLogin: boolean): Promise<TunnelResult> => {
  const failWith = (key: string): TunnelResult => {
    const msg = I18n.t(key);
    console.log('no web tunnel:', msg);
    reportTunnel(network, false, msg, '');
    return { code: -1, msg };
  };
  const reply = await callInTenant(network, () => getNetworkMasters(network));
  if (!reply.success) return failWith('utils.noPrimaryDev');
  const { onlineDeviceList: onlineMasters = [], masterCount } = reply;
  if ((masterCount ?? onlineMasters.length) <= 0) return failWith('utils.noPrimaryDev');
  if (!onlineMasters.length) return failWith('utils.noOnlineDev');

  const results: TunnelResult[] = [];
  for (const { serialNumber } of onlineMasters) {
    results.push(await openInTurn(network, serialNumber, allowSelfLogin));
  }
  const webTunnel = results.flatMap(({ deviceTunnelInfo }) => deviceTunnelInfo?.webTunnel ?? []);
  if (results.some(({ code }) => code)) {
    for (const { serialNumber, tunnelInfo } of webTunnel) {
      const record = recordOf(network);
      if (!record || snsOfTools.has(serialNumber)) continue;
      closeTunnel(network, tunnelInfo);
      storeTunnel(record, serialNumber);
    }
    return { code: -1, msg: I18n.t('utils.noOnlineDev') };
  }
  const { lnid, nimboGroupId } = network;
  return { code: 0, msg: '', deviceTunnelInfo: { lnid, nimboGroupId, webTunnel } };
};

/**
 * Opens the web tunnel to the device `sn`, or to all main devices that are online, and logs in. Open tunnels are used
 * again. With `allowSelfLogin`, a device that refuses the stored password counts as reached: the user then logs in
 * himself. Enters the network's tenant itself.
 */
export const createMasterDeviceWebTunnel = async (
  network: CloudNetwork,
  sn?: string,
  allowSelfLogin = false,
): Promise<TunnelResult> => {
  if (!recordOf(network)) {
    // Only tunnels of one network are stored: close those of another network first.
    void destroyMasterDeviceWebTunnel();
    snsOfTools.clear();
    const { lnid, nimboGroupId, tenantId } = network;
    storeRecord({ lnid, nimboGroupId, tenantId, webTunnel: [] });
  }
  if (!sn) return openForMainDevices(network, allowSelfLogin);
  snsOfTools.add(sn);
  return openInTurn(network, sn, allowSelfLogin);
};
