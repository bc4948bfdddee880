import { type StopFlag, withTimeout } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { passwordScreen } from '#/model/onSite/askDevicePassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { kestroReLogin } from '#/model/onSite/reLogin';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRefusal } from '#/services/device/DeviceError';
import { _kestroDevList } from '#/services/device/deviceLists';
import { kestroSysinfo, type SystemInfo } from '#/services/device/systemInfo';
import { missingWifi } from '../missingWifi';
import { nameOfPoint } from '../nameOfPoint';
import type { Family } from './judge';
import { Stopped } from './Stopped';

/** The phone is on another Wi-Fi. */
class OnOtherWifi extends Error {}

const LOGIN_TIMEOUT_MS = 20000;
const MAIN_LOGIN_TRIES = 1;
const POINT_LOGIN_TRIES = 50;
const Q7_GENERATION = 11;

/**
 * Logs in to the network's main device and to the access point that the phone is on, and returns their sessions and
 * what they say about themselves. Both have the same password; if the network's record lacks it, the user is asked.
 * `apName` distinguishes the access point from others of its model.
 */
export const openDevices = async (network: NetworkRecord | undefined, stopFlag: StopFlag) => {
  const record: Partial<NetworkRecord> = network ?? {};
  let isCalledOff = false;
  const callOff = () => {
    isCalledOff = true;
  };
  const question = passwordScreen(
    I18n.t('depthNetSpeed.pleaseInputRightPwd'),
    callOff,
    I18n.t('createNet.devicePwdRefused'),
  );
  try {
    // On another Wi-Fi, the network's password would go to foreign devices with the same addresses.
    const wifiAdvice = network?.mainSsid && (await missingWifi(network));
    if (wifiAdvice) throw new OnOtherWifi(wifiAdvice);
    const mainSid = await kestroReLogin(record, MAIN_LOGIN_TRIES, stopFlag, question);
    // If the user had to type the password, it is on the record by now.
    const point = deviceAt(settings.endpoints.kestro254, POINT_LOGIN_TRIES, stopFlag);
    const pointSid = await withTimeout(point.open(record.kestroPassword ?? ''), LOGIN_TIMEOUT_MS, stopFlag);
    // The second argument is true for the access point, which has a management address of its own.
    const vuInfo = await kestroSysinfo(mainSid, false, true);
    const apInfo = await kestroSysinfo(pointSid, true, true);
    const { devices = [] } = await _kestroDevList(undefined, mainSid, { sn: apInfo.serial_num });
    const name = devices.find(({ serialNumber }) => serialNumber === apInfo.serial_num)?.hostName;
    return { mainSid, pointSid, vuInfo, apInfo, apName: nameOfPoint(name, apInfo.product_class, apInfo.serial_num) };
  } catch (error) {
    if (isCalledOff) throw new Stopped();
    // A refusal may say how long the device is locked.
    if (isRefusal(error) || error instanceof OnOtherWifi) throw error;
    console.log('devices not opened', `${error}`);
    throw new Error(I18n.t('speedTest.loginDevFail'));
  }
};

const productLineOf = ({ software_version = '' }: SystemInfo) => software_version.split(',')[0] ?? '';
const isHomeRouter = ({ productType }: SystemInfo) => productType.includes('PEQ');

/**
 * Returns 'ap' for access points alone, 'vuap' for a gateway that routes for them, or undefined if the devices are no
 * such pair.
 */
export const topologyOf = (main: SystemInfo, point: SystemInfo): 'ap' | 'vuap' | undefined => {
  const isSameDevice = main.serial_num === point.serial_num && main.product_class === point.product_class;
  if (isSameDevice || productLineOf(main).includes('AP')) return 'ap';
  const isGateway = productLineOf(main).includes('VU') || isHomeRouter(main);
  const isPoint = productLineOf(point).includes('AP') || isHomeRouter(point);
  if (!isGateway || !isPoint) return undefined;
  return main.forwardMode === 'AC' ? 'ap' : 'vuap';
};

export const familyOf = (info: SystemInfo): Family =>
  isHomeRouter(info) || judgeNewVersion(info.software_version, Q7_GENERATION) ? 'Q7' : 'NOQ7';
