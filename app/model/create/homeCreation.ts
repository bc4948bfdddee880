import { Errorcode } from '#/core/constants/Errorcode';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { smartSceneList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getPhoneTimeZone } from '#/platform/phone';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { hasSessionEnded, isRefusal } from '#/services/device/DeviceError';
import { type RepeaterConfig, setWimWirelessRepeater } from '#/services/device/repeater';
import { stamp } from '#/services/device/stamp';
import { kestroGetWireless, kestroSetWirelessUrl, type Ssid, type WirelessConfig } from '#/services/device/wireless';
import { CREATION_FAILED } from './newDevice';
import { findRecord, type NewProject, storeProject } from './newProject';
import { setZone } from './setZone';
import {
  beginCreation,
  done,
  groupStep,
  identityStep,
  linesStep,
  passwordStep,
  runCreationSteps,
  type SetupTarget,
} from './steps';
import type { NetworkConfigRequest, NetworkData, StepOutcome } from './types';

/** The Wi-Fi of a home, for both bands or for one. */
type HomeSsid = Pick<Ssid, 'ssidName' | 'password' | 'relatedRadio' | 'wlanId'>;

export type HomeConfigRequest = NetworkConfigRequest & {
  ssidList: HomeSsid[];
  /** For a router that takes its Internet from another Wi-Fi. */
  repeaterConfig?: RepeaterConfig;
};

/** The scene that homes get in the cloud. */
export const homePlace = { scene: smartSceneList[0].nimboKey, alias: '' };

const encryptionOf = (password?: string) => (password ? 'wpa_wpa2-psk' : 'open');

const NO_WIFI_SETTINGS = 1002;
const WIFI_NOT_SET = 1003;

/** Returns the failure if the router's Wi-Fis can't be read. */
const wirelessFailureOf = (error: unknown): StepOutcome => {
  const { pzxa_kestroTokenExpired, pzxa_kestroPasswordSendTimeout } = Errorcode;
  return hasSessionEnded(error)
    ? { code: 401, msg: pzxa_kestroTokenExpired.code }
    : { code: (error as { code?: number }).code || -1, msg: pzxa_kestroPasswordSendTimeout.code };
};

const isSameWifi = (ssid: Ssid, otherSsid?: Ssid) =>
  ssid.ssidName === otherSsid?.ssidName &&
  ssid.password === otherSsid.password &&
  ssid.encryptionMode === otherSsid.encryptionMode &&
  ssid.relatedRadio === otherSsid.relatedRadio;

/**
 * Sets the name and password of a home router's Wi-Fi, or of two: one for each band. Does nothing if the router has
 * them already.
 */
export const setHomeWireless = async (
  kestroAddress: string,
  networkId: string,
  timeStamp: number,
  kestroSid: string,
  { ssidList }: Pick<HomeConfigRequest, 'ssidList'>,
): Promise<StepOutcome> => {
  let current: WirelessConfig;
  try {
    current = await kestroGetWireless({ mainDeviceUrl: kestroAddress, kestroUserToken: kestroSid });
  } catch (error) {
    return wirelessFailureOf(error);
  }
  const { ssidList: currentSsids = [] } = current;
  const [firstSsid] = currentSsids;
  if (!firstSsid) return { code: NO_WIFI_SETTINGS, msg: I18n.t('domain.noWifiSettings') };
  // What the user doesn't choose stays as the router has it.
  const newSsids = ssidList.slice(0, 2).map(
    ({ ssidName, relatedRadio, password }, index): Ssid => ({
      ...firstSsid,
      ssidName,
      relatedRadio,
      encryptionMode: encryptionOf(password),
      ...(password && ({ password } satisfies Partial<Ssid>)),
      ...(index > 0 && ({ wlanId: '2' } satisfies Partial<Ssid>)),
    }),
  );
  const isSet =
    currentSsids.length === newSsids.length && newSsids.every((ssid, index) => isSameWifi(ssid, currentSsids[index]));
  if (isSet) return done;
  try {
    const document: WirelessConfig = { ...stamp(current, timeStamp), networkId, ssidList: newSsids };
    await kestroSetWirelessUrl(kestroAddress, kestroSid, document);
    return done;
  } catch (error) {
    return { code: WIFI_NOT_SET, msg: I18n.t('domain.wifiNotSet'), isRefused: isRefusal(error) };
  }
};

/** Has the router take its Internet from another Wi-Fi, which also gives it its password and its own Wi-Fi. */
const setUpRepeater = async (
  { host, sid, networkData }: SetupTarget,
  { networkMgrPwd, repeaterConfig }: HomeConfigRequest,
): Promise<StepOutcome> => {
  // The router has the new password from now on, even if its answer is lost.
  networkData.triedPassword = networkMgrPwd;
  const { success, code, msg, isUnanswered } = await setWimWirelessRepeater(
    host,
    sid,
    repeaterConfig as RepeaterConfig,
  );
  return success ? done : { code: code || -1, msg, isUnanswered };
};

/**
 * Configures a home router and the devices behind it as a new network, and stores its record on the phone. The Wi-Fi is
 * set last. Once the router is seen on its new Wi-Fi, the caller has to call `deleteUnfinishedProject`.
 * `isNeedConfigWan`: also sets up the Internet line. `isRepeaterConfig`: only makes the router extend the Wi-Fi of
 * another one, and stores no record.
 */
export const createNewHomeNetwork = async (
  kestroAddress: string,
  networkData: NetworkData,
  networkId: string,
  timeStamp: number,
  kestroSid: string,
  request: HomeConfigRequest,
  isNeedConfigWan = false,
  isRepeaterConfig = false,
): Promise<StepOutcome> => {
  const [mainDevice] = networkData.masterList as [DeviceRecord];
  const target: SetupTarget = {
    host: kestroAddress,
    sid: kestroSid,
    networkData,
    mainDevice,
    networkId,
    timeStamp,
    request,
  };
  const newSsids = request.ssidList.map(({ ssidName }) => ssidName);
  let result = await beginCreation(target, newSsids);
  if (result.code !== 0) return result;
  result = await setZone(target);
  // If the router refuses the time zone, it is set up all the same. If it doesn't answer, the next attempt tries again.
  if (result.isUnanswered || result.code === CREATION_FAILED) return result;
  if (isRepeaterConfig) return setUpRepeater(target, request);

  result = await runCreationSteps([
    passwordStep(target),
    groupStep(target),
    ...(isNeedConfigWan ? [linesStep(target, {})] : []),
    identityStep(target),
  ]);
  if (result.code !== 0) return result;
  const { networkName, networkMgrPwd, ssidList } = request;
  const project = { networkId, networkName, networkMgrPwd, mainDevice, networkData, timeStamp, ssidList };
  await createNewHomeNetworkProject({ ...project, kestroSid: target.sid });
  // This comes last, because the phone may lose its Wi-Fi.
  return runCreationSteps([{ run: () => setHomeWireless(kestroAddress, networkId, timeStamp, target.sid, request) }]);
};

/** Stores the record of a home whose router has been configured, with its Wi-Fis and the phone's time zone. */
export const createNewHomeNetworkProject = async ({
  ssidList,
  ...project
}: NewProject & { ssidList: HomeSsid[] }): Promise<NetworkRecord> => {
  const { networkData, timeStamp } = project;
  return storeProject(project, {
    ...(networkData.isSupportTimeZone &&
      ({ timezone: getPhoneTimeZone(), timezoneConfigId: timeStamp } satisfies Partial<NetworkRecord>)),
    wirelessConfigId: timeStamp,
    placeDue: homePlace,
    ssidList: ssidList.map(
      ({ ssidName, password, relatedRadio }, index): Ssid => ({
        ssidName,
        password,
        fowardType: 'bridge',
        wlanId: index + 1,
        relatedRadio,
        enable: 'true',
        ishidden: 'false',
        encryptionMode: encryptionOf(password),
      }),
    ),
  });
};

/** Whether the cloud reaches the device. */
export const checkDeviceOnline = async (lnid: string, serialNumber: string): Promise<boolean> => {
  const network = findRecord(lnid);
  if (!network) return false;
  const { deviceList } = await getDevicesList(network, true, { status: 'ON' });
  return deviceList.some((device) => device.serialNumber === serialNumber);
};

/** Tells the cloud that the network is a home. Returns whether the cloud has accepted it. */
export const setHomeSceneToNimbo = async (lnid: string): Promise<boolean> => {
  const network = findRecord(lnid);
  if (!network) return false;
  return (await callInTenant(network, () => setNimboScene(network.nimboGroupId, homePlace.scene))).success;
};
