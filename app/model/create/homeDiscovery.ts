import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { getLayerSummary } from '#/model/topology/layers';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import { kestroNetworkConnect, type NetworkIdentity } from '#/services/device/enrolment';
import { kestroVuPortInfo } from '#/services/device/ports';
import { kestroSysinfoUrl, type SystemInfo } from '#/services/device/systemInfo';
import { kestroGetNetworkDial } from '#/services/device/wanLines';
import { failure, getFactoryStatus } from './newDevice';
import { openDevice } from './openDevice';
import { addInternetLines, readNewDevices, supportsTimeZone } from './perpareCreateNetData';
import type { DiscoveryFailure, FailedDiscovery, NetworkData } from './types';
import { readUnfinishedProjects } from './unfinishedProjects';

/** `progress`: percent. */
export type HomeCreateProgress = { step: 'login' | 'checknet'; progress: number };

type FoundRouter = {
  isNewNetwork: boolean;
  network: NetworkData;
  mainNetworkId: string | number;
  kestroSid: string;
  resultCount: number;
  topoData: TopoDrawItem[][];
  sysInfo: SystemInfo;
};

/** Whether the router has Internet, and what it lacks if not. */
type InternetState = {
  code: number;
  error?: DiscoveryFailure;
  errorCodeString?: string;
  dialType?: string;
  /** The router is set up and has its cable, but no Internet. */
  isOffline?: true;
};

/** A router without Internet is found, too: `error` says what it lacks. */
export type HomeDiscoveryResult = (FoundRouter & InternetState) | (FailedDiscovery & { network?: undefined });

const readFailureOf = (errorCodeString: string) => failure('kestroPostError', errorCodeString);

export const NO_CABLE = 1002;
const DIAL_UNREAD = 1003;
export const NOT_CONNECTED = 1004;

const withoutInternet = (code: number, error: DiscoveryFailure, errorCodeString: string) => ({
  code,
  error,
  errorCodeString,
});

/**
 * Checks whether a home router has Internet, and if not, why: no cable, no dialling settings or no connection.
 * `onProgress` gets the progress in percent.
 */
const checkInternet = async (
  { kestroSid, network }: FoundRouter,
  onProgress: (progress: number) => void,
): Promise<InternetState> => {
  const host = network.mainDeviceUrl;
  const { success, data: ports } = await kestroVuPortInfo(host, kestroSid);
  const wan = success ? ports?.List?.find(({ name }) => name === 'WAN') : undefined;
  if (!wan) return readFailureOf(I18n.t('domain.portsUnread'));
  if (wan.status !== 'on') return withoutInternet(NO_CABLE, 'portDown', I18n.t('domain.portDown'));
  onProgress(50);
  const readInternet = () => ensureSuccess(kestroNetworkConnect(kestroSid, true));
  // `internet` is undefined only if the router refuses to tell.
  const internet = await unlessRefused(readInternet).catch(() => ({ data: undefined }));
  if (internet?.data?.connnected === 'true') return { code: 0 };
  onProgress(80);
  const { success: isRead, data: dial } = await kestroGetNetworkDial(host, kestroSid, 'wan');
  onProgress(100);
  if (!isRead || !dial) return withoutInternet(DIAL_UNREAD, 'checkdiaFail', I18n.t('domain.dialUnread'));
  // After a refusal the router may be online, unless the line needs an account.
  if (!internet && dial.dial_type !== 'pppoe') return { code: 0 };
  return {
    ...withoutInternet(NOT_CONNECTED, 'netConnectErr', I18n.t('domain.noInternetYet')),
    dialType: dial.dial_type,
  };
};

/**
 * Checks a router that is set up already. It fails only if the router has neither a cable nor Internet from another
 * Wi-Fi.
 */
const checkConfiguredRouter = async (
  router: FoundRouter,
  onProgress: (progress: number) => void,
): Promise<InternetState> => {
  const { data: internet } = await kestroNetworkConnect(router.kestroSid, true);
  if (internet?.connnected !== 'false') return { code: 0 };
  const state = await checkInternet(router, onProgress);
  return state.code === NO_CABLE ? state : { code: 0, isOffline: true };
};

type Login = { host: string; kestroSid: string; kestroPassword: string };

/**
 * Reads a new home router with the devices behind it and the settings of its Internet line. `foundOn`: the Wi-Fi on
 * which the phone has found it.
 */
const readRouterNetwork = async (
  login: Login,
  { networkId, networkName }: NetworkIdentity,
  foundOn: string,
): Promise<NetworkData | FailedDiscovery> => {
  const { host, kestroSid } = login;
  const network = await readNewDevices(login, `${networkId}`);
  if ('error' in network) return network;
  network.networkName = `${networkName ?? ''}`;
  network.foundOn = foundOn;
  const [routeDevice] = network.gwLayerDevices ?? [];
  if (routeDevice) {
    network.routeDevice = routeDevice;
    network.isNeedConfigNetwork = true;
    await addInternetLines(network, kestroSid);
  }
  network.isSupportTimeZone = await supportsTimeZone(host, kestroSid);
  return network;
};

/**
 * Finds the home router whose Wi-Fi the phone has joined: signs in, reads the devices behind it, and checks whether it
 * has Internet. `isNewNetwork` in the result tells whether it still has to be set up. Never throws.
 */
export const perpareCreateHomeNetData = async (
  kestroAddress: string,
  kestroPassword: string,
  ssidName: string,
  onProgress: (progress: HomeCreateProgress) => void,
): Promise<HomeDiscoveryResult> => {
  const onCheckProgress = (progress: number) => onProgress({ step: 'checknet', progress });
  onProgress({ step: 'login', progress: 10 });
  const login = await openDevice(kestroAddress, kestroPassword, ssidName);
  if ('error' in login) return login;
  const { kestroSid } = login;
  const { msg, networkInfo } = await getFactoryStatus(kestroAddress, kestroSid);
  if (!networkInfo) return readFailureOf(msg);
  const sysInfo = await kestroSysinfoUrl(kestroAddress, kestroSid).catch(() => undefined);
  if (!sysInfo) return readFailureOf(Errorcode.fxsb_sysinfoPostError.showmsg);

  onCheckProgress(30);
  const network = await readRouterNetwork({ ...login, host: kestroAddress }, networkInfo, ssidName);
  if ('error' in network) return network;

  const lnid = `${networkInfo.networkId}`;
  const unfinishedProject = (await readUnfinishedProjects()).find(
    ({ mainDeviceSn, isSetUp }) => mainDeviceSn === sysInfo.serial_num && !isSetUp,
  );
  // A router that has its network's number, but still the Wi-Fi on which it was found, is only half set up.
  const isUnfinished = unfinishedProject?.networkId === lnid && unfinishedProject.foundOn === ssidName;
  const isNewNetwork = lnid === '0' || isUnfinished;
  if (isNewNetwork) network.networkToJoin = unfinishedProject;
  const router: FoundRouter = {
    isNewNetwork,
    network,
    mainNetworkId: isNewNetwork ? 0 : lnid,
    kestroSid,
    resultCount: getLayerSummary(network.layers).onlineCount,
    topoData: createNetTopologyPlusData(network.layers),
    sysInfo,
  };
  const check = isNewNetwork ? checkInternet : checkConfiguredRouter;
  return { ...router, ...(await check(router, onCheckProgress)) };
};
