import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { kestroMsgMap } from '#/core/helpers/kestroMsgMap';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { getLayerSummary, layerNameOf } from '#/model/topology/layers';
import { createWanRouteList, getWanTagSkill } from '#/model/wan/wanLibrary';
import type { NetworkIdentity } from '#/services/device/enrolment';
import { loginKestro } from '#/services/device/login';
import { kestroSysinfoUrl, type SystemInfo } from '#/services/device/systemInfo';
import { kestroGetTimeZone } from '#/services/device/timeZone';
import { CREATION_FAILED, failure, getFactoryStatus, getNeighborConflicts, getNewNetworkWireless } from './newDevice';
import { findRecord } from './newProject';
import { openRouter } from './newRouter';
import { openDevice } from './openDevice';
import { takeOverOldNetwork } from './takeOverOldNetwork';
import type { DiscoveryResult, FailedDiscovery, NetworkData, NetworkToJoin, OldKovNetwork } from './types';
import { deleteUnfinishedProject, readUnfinishedProjects } from './unfinishedProjects';

const readFailureOf = (errorCodeString: string) => failure('kestroPostError', errorCodeString);

/** The main device with its session. */
type MainDevice = { host: string; kestroSid: string; kestroPassword: string; info: SystemInfo };

/** Returns why a new network couldn't be read. */
const preparationFailureOf = (failReason?: string) => {
  const { fxsb_noDeviceError, fxsb_wirelessPostResultError, fxsb_noMasterError, fxsb_unkownError } = Errorcode;
  const reasons = new Map([
    ['noDevice', fxsb_noDeviceError],
    ['noSsidList', fxsb_wirelessPostResultError],
    ['noMaster', fxsb_noMasterError],
  ]);
  return readFailureOf((reasons.get(failReason ?? '') ?? fxsb_unkownError).showmsg);
};

/** A device that has just been switched on does not know yet what is around it. */
const STARTUP_TIMEOUT_MS = 15000;

/**
 * Reads the devices that the main device sees and that don't belong to a network yet. They may still be starting, so it
 * tries again for a while.
 */
export const readNewDevices = async (
  { host, kestroSid, kestroPassword }: Omit<MainDevice, 'info'>,
  lnid: string,
): Promise<NetworkData | FailedDiscovery> => {
  const access: NetworkRecord = { mainDeviceUrl: host, kestroUserToken: kestroSid, lnid, kestroPassword };
  let failReason: string | undefined;
  const read = async () => {
    const result = await perpareCommonData({ ...access }, false, false);
    failReason = result.success && !result.productTypeCountList?.length ? 'noDevice' : result.failReason;
    return result;
  };
  const pace = { every: 3000, until: Date.now() + STARTUP_TIMEOUT_MS };
  const network = await poll(read, ({ success }) => success, pace);
  if (!network?.success || failReason) return preparationFailureOf(failReason);
  if (!network.masterList?.length) return preparationFailureOf('noMaster');
  return { ...network, isNeedConfigNetwork: false };
};

/** Adds the Internet lines of the device at the exit. */
export const addInternetLines = async (network: NetworkData, kestroSid: string): Promise<void> => {
  const [mainDevice] = network.masterList as [DeviceRecord];
  const wan = await createWanRouteList(network, kestroSid, mainDevice);
  const wanTagSkill = await getWanTagSkill(network, kestroSid, mainDevice);
  if (wan.wanConfig) wan.wanConfig.wanTagSkill = wanTagSkill;
  network.wan = { ...wan, wanTagSkill };
};

/** Whether the main device can be given a time zone. Undefined when it doesn't answer. */
export const supportsTimeZone = async (host: string, kestroSid: string) => {
  try {
    return !!(await unlessRefused(() => ensureSuccess(kestroGetTimeZone(host, kestroSid))))?.data?.timezone;
  } catch {
    return undefined;
  }
};

/**
 * Returns the network to which the devices on this Wi-Fi belong already. Updates their password and session in the
 * phone's record of it. If the phone has none, stores a new one and sends it to the cloud. Deletes the note that the
 * network's creation isn't finished.
 */
const findConfiguredNetwork = async (
  main: MainDevice,
  identity: NetworkIdentity,
  ssidName: string,
): Promise<DiscoveryResult> => {
  const { host, kestroSid, kestroPassword, info } = main;
  const { networkId: mainNetworkId } = identity;
  let network = findRecord(`${mainNetworkId}`);
  if (network) {
    const { lnid } = network;
    await networkStore.updateNetwork({ lnid, kestroPassword, kestroUserToken: kestroSid });
  } else {
    const { msg, wirelessInfo } = await getNewNetworkWireless(host, kestroSid);
    if (!wirelessInfo) return readFailureOf(msg);
    const { serial_num = '', product_class = '', productType } = info;
    const device = [serial_num, product_class, productType] as const;
    // The creation may have stopped just before the record was stored.
    const unfinishedProject = (await readUnfinishedProjects()).find(
      ({ networkId, isFixed }) => networkId === `${mainNetworkId}` && !isFixed,
    );
    const access = [ssidName, kestroPassword, kestroSid] as const;
    network = await takeOverOldNetwork(identity, wirelessInfo, ...access, ...device, unfinishedProject?.placeDue);
  }
  void deleteUnfinishedProject(info.serial_num);
  return { code: 0, isNewNetwork: false, network, mainNetworkId: `${mainNetworkId}`, kestroSid };
};

/**
 * Signs in to the gateway or router that connects the new devices to the Internet (`device`), and keeps the session in
 * its record. Returns the failure, if there is one. If `device` is the main device itself, it takes over the session
 * that is open already.
 */
const openRouteDevice = async (
  { host, kestroSid, kestroPassword, info }: MainDevice,
  device: DeviceRecord,
  passwords: string[],
): Promise<FailedDiscovery | undefined> => {
  const isMain = device.serialNumber === info.serial_num;
  const isRouter = isKumaKov(device.productClass, device.softwareVersion);
  // The device has only a local address. If the phone is elsewhere, another device may answer there.
  if ((isRouter || !isMain) && host !== Urls.kestro) {
    return failure('onSiteOnly', I18n.t('createNet2.onSiteOnlyText', { name: device.productClass }));
  }
  if (isRouter) {
    const { code, msg = '', isRefused } = await openRouter(device, passwords);
    if (code === 0) return undefined;
    return isRefused
      ? failure('routeDevicePasswordError', kestroMsgMap(msg))
      : readFailureOf(msg || Errorcode.fxsb_loginPostError.showmsg);
  }
  const login = isMain
    ? { kestroSid }
    : await loginKestro(`${device.localIp}`, DEVICE_ADMIN_USER, kestroPassword, 0, { stop: false });
  device.kestroSid = login.kestroSid;
  if (isMain) device.localIp ??= host;
  return undefined;
};

/**
 * Returns the network that new devices are to join: that of a router that was set up before (`routerNetwork`), or one
 * whose creation broke off. Returns undefined if they become a network of their own.
 */
const findNetworkToJoin = async (
  { info, kestroPassword }: MainDevice,
  routerNetwork: OldKovNetwork | undefined,
): Promise<NetworkToJoin | undefined> => {
  if (routerNetwork) {
    const { networkId, networkName, webPassword } = routerNetwork;
    return { networkId: `${networkId}`, networkName, networkMgrPwd: webPassword, isFixed: true };
  }
  // Leaves out those that were to join the network of a router (`isFixed`): the user decides that anew each time.
  const unfinishedProject = (await readUnfinishedProjects()).find(
    ({ mainDeviceSn, isFixed }) => mainDeviceSn === info.serial_num && !isFixed,
  );
  if (!unfinishedProject) return undefined;
  const { networkId, networkName, networkMgrPwd, timeStamp, enteredLines, isFixed, placeDue } = unfinishedProject;
  const { kestroPassword: formerPassword } = unfinishedProject;
  // The network has devices, so its creation did succeed. This device has been reset since, and may be elsewhere now.
  if (kestroPassword === DEVICE_FACTORY_PASSWORD && findRecord(networkId)?.totalCount) return undefined;
  return { networkId, networkName, networkMgrPwd, formerPassword, timeStamp, enteredLines, isFixed, placeDue };
};

/**
 * Signs in to the gateway or router that connects the new devices to the Internet. Adds its Internet lines to
 * `network`, and notes there whether the user can set them (`isNeedConfigNetwork`). Returns the failure, if there is
 * one. `routePassword`: the password that the user has typed for this device.
 */
const addRouteDevice = async (
  main: MainDevice,
  network: NetworkData,
  routeDevice: DeviceRecord,
  routePassword: string,
): Promise<FailedDiscovery | undefined> => {
  const { networkToJoin } = network;
  const passwords = [
    networkToJoin?.networkMgrPwd,
    networkToJoin?.formerPassword,
    routePassword,
    DEVICE_FACTORY_PASSWORD,
  ];
  const failed = await openRouteDevice(
    main,
    routeDevice,
    passwords.flatMap((password) => password || []),
  );
  if (failed) return failed;
  // The new devices take the password of the router that they join.
  if (networkToJoin?.isFixed && routeDevice.webPassword) networkToJoin.networkMgrPwd = routeDevice.webPassword;
  // The lines of an existing network stay as they are.
  network.isNeedConfigNetwork = !networkToJoin?.isFixed;
  await addInternetLines(network, main.kestroSid);
  // An earlier attempt to create the network may have set them.
  network.hasSetLines = !!networkToJoin && !!network.wan?.isRead;
  // From afar, setting lines that couldn't be read might cut off the device.
  if (main.host !== Urls.kestro && !network.wan?.isRead) network.isNeedConfigNetwork = false;
  return undefined;
};

/** Lists the devices of a new network. */
const listDevices = async (network: NetworkData, kestroAddress: string) => {
  // Without `mainDeviceUrl`, the list marks the device to which the phone is connected.
  const connectedNetwork = kestroAddress === Urls.kestro ? { ...network, mainDeviceUrl: undefined } : network;
  return (await getDevicesList(connectedNetwork, false, { page: 1, perPage: 1000 })).deviceList;
};

/**
 * Reads all that is needed to make new devices a network: the devices, those around them that belong to other networks,
 * and the Internet lines. `foundOn`: the Wi-Fi that the phone is on; empty from afar. `routePassword`: the password
 * that the user has typed for the gateway or router. `routerNetwork`: the network of a router that the devices are to
 * join.
 */
const findNewNetwork = async (
  main: MainDevice,
  { networkId, networkName }: NetworkIdentity,
  foundOn: string,
  routePassword: string,
  routerNetwork: OldKovNetwork | undefined,
): Promise<DiscoveryResult> => {
  const { host, kestroSid } = main;
  const network = await readNewDevices(main, `${networkId}`);
  if ('error' in network) return network;
  network.networkName = `${networkName ?? ''}`;
  const networkToJoin = await findNetworkToJoin(main, routerNetwork);

  const idToJoin = networkToJoin?.networkId;
  const neighbors = await getNeighborConflicts(host, `${networkId}`, kestroSid, network, !!networkToJoin, idToJoin);
  // `oldDeviceList`: the devices of the network that the new ones are to join.
  const { code, errorCodeString = '', conflictList = [], oldDeviceList: existingDevices = [] } = neighbors;
  if (code !== 0) {
    // The gateway's firmware may be too old for the controller beside it. The user can update it then.
    const outdated = code === Errorcode.fxsb_hasVuAcConflict.code ? network : undefined;
    return { ...readFailureOf(errorCodeString), code: code === -1 ? CREATION_FAILED : code, outdated };
  }

  // Without the router the new devices have nothing to join.
  const isRouterGone = networkToJoin?.isFixed && !existingDevices.length;
  network.networkToJoin = isRouterGone ? undefined : networkToJoin;
  network.foundOn = foundOn;
  const existingGateways = existingDevices.filter(({ devMode }) => layerNameOf(devMode) === 'gwLayer');
  const gwLayerDevices = [...(network.gwLayerDevices ?? []), ...existingGateways];
  const [routeDevice] = gwLayerDevices;
  network.gwLayerDevices = gwLayerDevices;
  network.routeDevice = routeDevice;
  const failed = routeDevice && (await addRouteDevice(main, network, routeDevice, routePassword));
  if (failed) return failed;
  network.isSupportTimeZone = await supportsTimeZone(host, kestroSid);

  return {
    code: 0,
    isNewNetwork: true,
    network,
    mainNetworkId: 0,
    kestroSid,
    resultCount: getLayerSummary(network.layers).onlineCount,
    conflictCount: conflictList.length,
    conflictList,
    topoData: createNetTopologyPlusData(network.layers),
    deviceList: [...(await listDevices(network, host)), ...existingDevices],
  };
};

/**
 * Finds out what is behind the Wi-Fi that the phone has joined: new devices (`isNewNetwork`), a network that is set up
 * already, or a wireless bridge (`isPykDevice`). Never throws. `routePassword`: the password that the user has typed
 * for the gateway or router. `isAddToOldKovDevice`: new devices are to join the network of a router that was set up
 * before (`oldKovDeviceNetworkInfo`).
 */
export const perpareCreateNetData = async (
  kestroAddress: string,
  kestroPassword: string,
  routePassword: string,
  ssidName: string,
  isAddToOldKovDevice = false,
  oldKovDeviceNetworkInfo?: OldKovNetwork,
): Promise<DiscoveryResult> => {
  // From afar, neither the phone's Wi-Fi nor an address tells which site the devices are on.
  const foundOn = kestroAddress === Urls.kestro ? ssidName : '';
  const login = await openDevice(kestroAddress, kestroPassword, foundOn);
  if ('error' in login) return login;
  const { kestroSid } = login;
  const info = await kestroSysinfoUrl(kestroAddress, kestroSid).catch(() => undefined);
  if (!info) return readFailureOf(Errorcode.fxsb_sysinfoPostError.showmsg);
  if (info.productType === 'PYK') return { code: 0, isPykDevice: true, kestroSid, deviceInfo: info };
  const main: MainDevice = { host: kestroAddress, info, kestroSid, kestroPassword: login.kestroPassword };

  const { msg, networkInfo } = await getFactoryStatus(kestroAddress, kestroSid);
  if (!networkInfo) return readFailureOf(msg);
  if (`${networkInfo.networkId}` !== '0') return findConfiguredNetwork(main, networkInfo, foundOn);
  const routerNetwork = isAddToOldKovDevice ? oldKovDeviceNetworkInfo : undefined;
  return findNewNetwork(main, networkInfo, foundOn, routePassword, routerNetwork);
};
