import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { I18n } from '#/core/text/I18n';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { readVlanPools } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandDocument, demandList } from '#/services/cloud/cloudCall';
import type { VlanPool } from '#/services/cloud/smartScene';
import { getVpnAccountMaxNum, getVpnConfig, getVpnUser, setVpnConfig, type VpnConfig } from '#/services/cloud/vpn';
import { kovGetInterfaceList, type RouterPort, type RouterPortList } from '#/services/device/kov/portPanel';

export type VpnAccount = { account: string; password: string };

/** By their names. A password is empty when the cloud didn't tell it. */
export type VpnAccounts = Record<string, VpnAccount>;

/** Returns a local network with its addresses, as the gateway or a switch gives them out. */
export const lanOf = (pool: VlanPool) => ({
  name: pool.desc,
  ipAddr: pool.gwSviIpAddr || pool.swSviIpAddr,
  ipMask: pool.gwSviMask || pool.swSviMask,
  dns: pool.gwDns || pool.swDns,
  startIp: pool.gwDhcpIpStart || pool.swDhcpIpStart,
  endIp: pool.gwDhcpIpEnd || pool.swDhcpIpEnd,
});

export type VpnLan = ReturnType<typeof lanOf>;

export type RemoteAccess = {
  router: DeviceRecord;
  isOn: boolean;
  vpnConfig: Partial<VpnConfig>;
  /** The addresses that users get, and the key that they need. */
  vpnBaseInfo: VpnBaseArgs;
  /** The Internet lines that are up; users connect to the first. */
  wanConfig: RouterPort[];
  lanConfig: VpnLan[];
  accountMap: VpnAccounts;
  maxAccountNum: number;
};

/** Returns the network's router for remote access, which only command-line routers support. Throws if there is none. */
export const vpnRouterOf = ({ gwLayerDevices }: NetworkRecord): DeviceRecord => {
  const router = gwLayerDevices?.find((device) => isKumaKov(device.productClass, device.softwareVersion));
  if (!router) throw new Error(I18n.t('sceneApply.noKovNosupportHint'));
  return router;
};

const splitWords = (text?: string) => `${text ?? ''}`.split(' ');

export const baseInfoOf = ({ ipLocalPool, ipcpDns, ikePrePassword }: Partial<VpnConfig>): VpnBaseArgs => {
  const [startAddr = '', endAddr = ''] = splitWords(ipLocalPool);
  return { startAddr, endAddr, dns: splitWords(ipcpDns)[0] ?? '', secretKey: ikePrePassword ?? '' };
};

/** Some routers send the flag as a number. */
export const isVpnOn = ({ vpdnEnalbe }: Partial<VpnConfig>) => Number(vpdnEnalbe) === 1;

/** `isNew`: the router may never have had a VPN, and so no document of it. */
export const readVpnConfig = async (network: NetworkRecord, isNew = false): Promise<Partial<VpnConfig>> => {
  const { serialNumber: sn } = vpnRouterOf(network);
  const { data } = await atCloud(network, () => getVpnConfig(network, sn));
  return isNew ? (data ?? {}) : demandDocument(data);
};

export const readVpnAccounts = async (network: NetworkRecord): Promise<VpnAccounts> => {
  const { serialNumber: sn } = vpnRouterOf(network);
  const { data } = await atCloud(network, () => getVpnUser(network, sn));
  return Object.fromEntries(
    demandList(data).map(({ username, password }) => [username, { account: username, password }]),
  );
};

/** The Internet lines that are up. WAN0 comes first, wherever its port is. */
export const activeLinesOf = (portList: RouterPortList['portList'] = []): RouterPort[] =>
  portList
    .flat()
    .filter((port) => port !== null)
    .filter(({ type, status }) => type === 'WAN' && status === 'on')
    .sort((a, b) => `${a.name}`.localeCompare(`${b.name}`));

const readLines = async (network: NetworkRecord): Promise<RouterPort[]> => {
  const router = vpnRouterOf(network);
  const { serialNumber, productClass } = router;
  const { code, msg, portList } = await kovGetInterfaceList(serialNumber, router, network, productClass);
  if (code !== 0) throw new Error(msg);
  return activeLinesOf(portList);
};

/** Returns the interface on which a line's VPN listens. */
export const interfaceOf = ({ dialers, alias = '' }: RouterPort): string => dialers?.[0] ?? alias;

/** Whether the VPN listens on a line that is down, or was set up again since: then no user can connect. */
export const hasLostLine = ({ vpnConfig, wanConfig }: Pick<RemoteAccess, 'vpnConfig' | 'wanConfig'>): boolean =>
  isVpnOn(vpnConfig) &&
  !!vpnConfig.ipsecIntfAlais &&
  !wanConfig.some((line) => interfaceOf(line) === vpnConfig.ipsecIntfAlais);

/**
 * Reads from the cloud all that the page for remote access by VPN shows: its settings, the Internet lines, the networks
 * behind the router, and the accounts. `isNew`: the router may never have had a VPN, and so no settings for it.
 */
export const readRemoteAccess = async (network: NetworkRecord, isNew = false): Promise<RemoteAccess> => {
  const router = vpnRouterOf(network);
  const [config, lines, vlans, accountLimit, accountMap] = await Promise.all([
    readVpnConfig(network, isNew),
    readLines(network),
    readVlanPools(network, true),
    atCloud(network, () => getVpnAccountMaxNum(network, router.serialNumber)),
    readVpnAccounts(network),
  ]);
  const isOn = isVpnOn(config);
  const vpnBaseInfo = baseInfoOf(config);
  const isServer = (line: RouterPort) => Number(isOn && interfaceOf(line) === config.ipsecIntfAlais);
  return {
    router,
    isOn,
    vpnConfig: config,
    vpnBaseInfo,
    // The line that the VPN uses comes first.
    wanConfig: lines.sort((a, b) => isServer(b) - isServer(a)),
    // The VPN's own interface may be among them.
    lanConfig: vlans.map(lanOf).filter(({ ipAddr }) => ipAddr !== vpnBaseInfo.startAddr),
    accountMap,
    maxAccountNum: accountLimit.data ?? 0,
  };
};

/** Switches remote access off. The router keeps its settings and users. */
export const endRemoteAccess = async (network: NetworkRecord): Promise<void> => {
  const config = await readVpnConfig(network);
  if (!isVpnOn(config)) return;
  const { serialNumber: sn } = vpnRouterOf(network);
  await changeAtCloud(
    network,
    () => setVpnConfig(network, sn, { ...config, vpdnEnalbe: false }),
    async () => !isVpnOn(await readVpnConfig(network)),
  );
};
