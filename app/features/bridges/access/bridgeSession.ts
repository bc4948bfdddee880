import { Canceled } from '#/core/changes/Canceled';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { createMasterDeviceWebTunnel, keepSelfLogin } from '#/services/cloud/webTunnels';
import { nbGetNetworkId } from '#/services/device/bridges/bridgeDocuments';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { errorMessage, hasSessionEnded } from '#/services/device/DeviceError';
import type { Sid } from '#/services/device/deviceCommand';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { BridgeAccess, BridgeTarget } from './BridgeAccess';
import { isElsewhere } from './belonging';
import { bridgeWifiFault, joinAnother } from './joinBridgeWifi';
import { loginToBridge } from './loginToBridge';
import { noteRefusal, whileHere } from './whileHere';

// Runs requests at one bridge of a network, which answers for all. A session that has ended is renewed once.

/** How each network's bridges were last reached. */
const lastAccesses = new Map<string, { access: BridgeAccess; heardAt: number }>();

/** On site and through the cloud they are reached in different ways. Another user of the phone has his own. */
const keyOf = ({ network, fromNimbo }: BridgeTarget) => `${getOwner()} ${network.lnid} ${fromNimbo}`;

/** Stores how the network's bridges are reached. All screens use it from then on. */
export const keepAccess = <Access extends BridgeAccess>(target: BridgeTarget, access: Access) => {
  lastAccesses.set(keyOf(target), { access, heardAt: Date.now() });
  return access;
};

/** How the network's bridges are reached now. */
export const accessOf = (target: BridgeTarget): BridgeAccess =>
  lastAccesses.get(keyOf(target))?.access ?? target.deviceInfo;

/** A tunnel that was silent for longer may have closed. */
const TUNNEL_FRESH_MS = 60 * 1000;

/** Opens the tunnel again if it has closed. The session is empty if the bridge refuses the cloud's password. */
const renewTunnel = async (target: BridgeTarget): Promise<BridgeAccess> => {
  const access = accessOf(target);
  const sn = access.tunnelInfo?.webTunnel[0]?.serialNumber ?? access.sn;
  if (!sn) return access;
  const { deviceTunnelInfo } = await createMasterDeviceWebTunnel(target.network, sn, true);
  const tunnel = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo;
  if (!tunnel) return access;
  const { weburl, kestroSid } = tunnel;
  return keepAccess<BridgeAccess>(target, { ...access, weburl, kestroSid, tunnelInfo: deviceTunnelInfo });
};

/** Wi-Fi and password may have changed since the screen was opened. */
const withCurrentData = (target: BridgeTarget): BridgeTarget => {
  const [network = target.network] = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === target.network.lnid });
  return { ...target, network, deviceInfo: accessOf(target) };
};

/** Throws for another project's bridges: a shared Wi-Fi may have the same name there, and they the same password. */
const refuseOthers = async (network: NetworkRecord, { weburl, kestroSid, wifiName, sysinfo }: BridgeAccess) => {
  if (!wifiName || wifiName === getWifiName(sysinfo?.sys_mac ?? '')) return;
  const reportedNetwork = await nbGetNetworkId(weburl, kestroSid, true);
  if (isElsewhere(reportedNetwork, network)) {
    throw new Error(I18n.t('netBridgeMng.connectCurrentProjectReleased', { name: reportedNetwork.networkName }));
  }
};

/** `onlyPassword`: tries no other password. */
export const login = async (
  target: BridgeTarget,
  mayAsk: () => boolean,
  onlyPassword?: string,
): Promise<BridgeAccess & { kestroSid: string }> => {
  const { network, deviceInfo, fromNimbo } = withCurrentData(target);
  const wifiName = fromNimbo ? undefined : await readCurrentSsid();
  const passwords = onlyPassword ? { kestroPsd: onlyPassword } : { ...network, kestroPsd: deviceInfo.kestroPsd };
  const access = { ...deviceInfo, wifiName, ...(await loginToBridge(deviceInfo.weburl, passwords, wifiName, mayAsk)) };
  await refuseOthers(network, access);
  if (fromNimbo) keepSelfLogin(network, access.sn ?? '', access.kestroSid, access.kestroPsd);
  return keepAccess(target, access);
};

/** Signs in. If that fails on site, lets the user join another Wi-Fi and tries again. */
const loginSomewhere = async (target: BridgeTarget, mayAsk: () => boolean): Promise<BridgeAccess> => {
  for (;;) {
    try {
      // The phone may have reached other bridges meanwhile.
      const fault = target.fromNimbo ? '' : await bridgeWifiFault(withCurrentData(target));
      if (fault) throw new Error(fault);
      return await login(target, mayAsk);
    } catch (error) {
      if (target.fromNimbo || error instanceof Canceled) throw error;
      await joinAnother(errorMessage(error), () => bridgeWifiFault(withCurrentData(target)), mayAsk);
    }
  }
};

const runningTasks = new Map<string, Promise<BridgeAccess>>();

/**
 * Runs a task, such as a login, once for all requests that need it at the same time, so that the user is asked only
 * once. If he cancels, he isn't asked the same again for a moment.
 */
const runShared = (target: BridgeTarget, task: string, startTask: () => Promise<BridgeAccess>) => {
  const key = `${task} ${keyOf(target)}`;
  const run = async () => {
    try {
      return await startTask();
    } catch (error) {
      if (error instanceof Canceled) noteRefusal(keyOf(target));
      throw error;
    } finally {
      runningTasks.delete(key);
    }
  };
  const runningTask = runningTasks.get(key) ?? run();
  runningTasks.set(key, runningTask);
  return runningTask;
};

const renewSession = (target: BridgeTarget, endedSid: Sid, mayAsk: () => boolean) =>
  runShared(target, 'renew', async () => {
    const isNew = ({ kestroSid }: BridgeAccess) => !!kestroSid && kestroSid !== endedSid;
    if (isNew(accessOf(target))) return accessOf(target);
    const access = target.fromNimbo ? await renewTunnel(target) : accessOf(target);
    return isNew(access) ? access : loginSomewhere(target, mayAsk);
  });

const hasAnsweredLately = (target: BridgeTarget) =>
  Date.now() - (lastAccesses.get(keyOf(target))?.heardAt ?? 0) < TUNNEL_FRESH_MS;

/** Makes sure that the phone is on a Wi-Fi of the bridges or, through the cloud, that the tunnel is open. */
const ensureReachable = async (target: BridgeTarget, mayAsk: () => boolean): Promise<BridgeAccess> => {
  if (target.fromNimbo)
    return hasAnsweredLately(target) ? accessOf(target) : runShared(target, 'reach', () => renewTunnel(target));
  const check = () => bridgeWifiFault(withCurrentData(target));
  const fault = await check();
  if (!fault) return accessOf(target);
  return runShared(target, 'reach', async () => {
    await joinAnother(fault, check, mayAsk);
    return accessOf(target);
  });
};

/**
 * Runs a request at one of the wireless bridges of a network, over which the others are reached, too. Brings the phone
 * onto its Wi-Fi or opens the way through the cloud, and logs in, also when the session has ended. Throws `Canceled` if
 * the user cancels one of its questions. Once he has left the screen, it asks him none.
 */
export const atBridge = async <T>(
  target: BridgeTarget,
  runRequest: (weburl: string, sid: string) => Promise<T>,
): Promise<T> => {
  const setHeardAt = (heardAt: number) => {
    const lastAccess = lastAccesses.get(keyOf(target));
    if (lastAccess) lastAccess.heardAt = heardAt;
  };
  const run = async ({ weburl, kestroSid = '' }: BridgeAccess) => {
    const answer = await runRequest(weburl, kestroSid);
    setHeardAt(Date.now());
    return answer;
  };
  const mayAsk = whileHere(keyOf(target));
  const access = await ensureReachable(target, mayAsk);
  try {
    return await run(access);
  } catch (error) {
    if (hasSessionEnded(error)) return run(await renewSession(target, access.kestroSid, mayAsk));
    // Makes the next request check the tunnel first.
    setHeardAt(0);
    throw error;
  }
};
