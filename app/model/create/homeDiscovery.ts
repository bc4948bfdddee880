import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { getLayerSummary } from '#/model/topology/layers';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { kestroVuPortInfo } from '#/services/device/ports';
import { kestroSysinfoUrl, type SystemInfo } from '#/services/device/systemInfo';
import { kestroGetNetworkDial } from '#/services/device/wanLines';
import { readBegun, type UnfinishedProject } from './begun';
import { failure, getFactoryStatus } from './newDevice';
import { openDevice } from './openDevice';
import { addEgress, prepareNew, supportsTimeZone } from './perpareCreateNetData';
import type { DiscoveryFailure, Failed, NetworkData } from './types';

/** `progress`: percent. */
export type HomeCreateProgress = { step: 'login' | 'checknet'; progress: number };

type Router = {
  isNewNetwork: boolean;
  network: NetworkData;
  mainNetworkId: string | number;
  kestroSid: string;
  resultCount: number;
  topoData: TopoDrawItem[][];
  sysInfo: SystemInfo;
};

type Line = {
  code: number;
  error?: DiscoveryFailure;
  errorCodeString?: string;
  dialType?: string;
  /** The router is set up and has its cable, but no Internet. */
  isOffline?: true;
};

/** A router without Internet is found, too: `error` says what it lacks. */
export type HomeDiscoveryResult = (Router & Line) | (Failed & { network?: undefined });

const unread = (errorCodeString: string) => failure('kestroPostError', errorCodeString);

const NO_CABLE = 1002;

const lacks = (code: number, error: DiscoveryFailure, errorCodeString: string) => ({ code, error, errorCodeString });

/** Checks whether the router has Internet, and what it lacks if not. */
const checkInternet = async ({ kestroSid, network }: Router, onProgress: (progress: number) => void): Promise<Line> => {
  const host = network.mainDeviceUrl;
  const { success, data: ports } = await kestroVuPortInfo(host, kestroSid);
  const wan = success ? ports?.List?.find(({ name }) => name === 'WAN') : undefined;
  if (!wan) return unread(I18n.t('domain.portsUnread'));
  if (wan.status !== 'on') return lacks(NO_CABLE, 'portDown', I18n.t('domain.portDown'));
  onProgress(50);
  const ask = () => ensureSuccess(kestroNetworkConnect(kestroSid, true));
  const internet = await unlessRefused(ask).catch(() => ({ data: undefined }));
  if (internet?.data?.connnected === 'true') return { code: 0 };
  onProgress(80);
  const { success: isRead, data: dial } = await kestroGetNetworkDial(host, kestroSid, 'wan');
  onProgress(100);
  if (!isRead || !dial) return lacks(1003, 'checkdiaFail', I18n.t('domain.dialUnread'));
  // If the router refuses to tell, it may be online, unless the line needs an account.
  if (!internet && dial.dial_type !== 'pppoe') return { code: 0 };
  return { ...lacks(1004, 'netConnectErr', I18n.t('domain.noInternetYet')), dialType: dial.dial_type };
};

/** Checks a router that is set up already. It fails only if the router has neither a cable nor Internet from another Wi-Fi. */
const checkSetUp = async (router: Router, onProgress: (progress: number) => void): Promise<Line> => {
  const { data: internet } = await kestroNetworkConnect(router.kestroSid, true);
  if (internet?.connnected !== 'false') return { code: 0 };
  const line = await checkInternet(router, onProgress);
  return line.code === NO_CABLE ? line : { code: 0, isOffline: true };
};

/** Finds the home router whose Wi-Fi the phone has joined, and checks whether it has Internet. Never throws. */
export const perpareCreateHomeNetData = async (
  kestroAddress: string,
  kestroPassword: string,
  ssidName: string,
  onProgress: (progress: HomeCreateProgress) => void,
): Promise<HomeDiscoveryResult> => {
  const checking = (progress: number) => onProgress({ step: 'checknet', progress });
  onProgress({ step: 'login', progress: 10 });
  const login = await openDevice(kestroAddress, kestroPassword, ssidName);
  if ('error' in login) return login;
  const { kestroSid } = login;
  const { msg, networkInfo } = await getFactoryStatus(kestroAddress, kestroSid);
  if (!networkInfo) return unread(msg);
  const sysInfo = await kestroSysinfoUrl(kestroAddress, kestroSid).catch(() => undefined);
  if (!sysInfo) return unread(Errorcode.fxsb_sysinfoPostError.showmsg);

  checking(30);
  const lnid = `${networkInfo.networkId}`;
  const access = { host: kestroAddress, kestroSid, kestroPassword: login.kestroPassword };
  const network = await prepareNew(access, lnid);
  if ('error' in network) return network;
  Object.assign(network, { networkName: `${networkInfo.networkName ?? ''}`, foundOn: ssidName });
  const [routeDevice] = network.gwLayerDevices ?? [];
  if (routeDevice) {
    Object.assign(network, { routeDevice, isNeedConfigNetwork: true });
    await addEgress(network, kestroSid);
  }
  network.isSupportTimeZone = await supportsTimeZone(kestroAddress, kestroSid);

  const isBegun = ({ mainDeviceSn, isSetUp }: UnfinishedProject) => mainDeviceSn === sysInfo.serial_num && !isSetUp;
  const unfinished = (await readBegun()).find(isBegun);
  // If the router still has the Wi-Fi on which it was found, its creation hasn't been finished.
  const isNewNetwork = lnid === '0' || (unfinished?.networkId === lnid && unfinished.foundOn === ssidName);
  if (isNewNetwork) network.goesOn = unfinished;
  const router: Router = {
    isNewNetwork,
    network,
    mainNetworkId: isNewNetwork ? 0 : lnid,
    kestroSid,
    resultCount: getLayerSummary(network.layers).onlineCount,
    topoData: createNetTopologyPlusData(network.layers),
    sysInfo,
  };
  const check = isNewNetwork ? checkInternet : checkSetUp;
  return { ...router, ...(await check(router, checking)) };
};
