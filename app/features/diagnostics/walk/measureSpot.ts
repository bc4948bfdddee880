import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { findPoint } from '#/features/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _kestroDevList } from '#/services/device/deviceLists';
import { interfereTest } from '#/services/device/measurement';
import { getAccessType2, readJoinedPoint } from '#/services/device/phoneWifi';
import { missingWifi } from '../missingWifi';
import { answerOf } from '../speed/answerOf';
import { measureWay, type PhoneProgress } from '../speed/measurePhone';
import { checkStop } from '../speed/Stopped';
import type { NetCheckSpotResult } from './walkTypes';

const SECONDS_PER_WAY = 10;
const FIND_POINT_TIMEOUT_MS = 15000;
const SCAN_TIMEOUT_MS = 15000;
const USABLE_LINK_SHARE = 0.65;

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

/**
 * Returns the access point that the phone is on, as the main device lists it. The cloud finds it by its BSSID, so that
 * no password has to be sent to devices here.
 */
const readPoint = async (network: NetworkRecord): Promise<NetCheckSpotResult['connectApInfo']> => {
  const { bssid } = await readJoinedPoint();
  const point = bssid && (await findPoint(network, bssid));
  if (!point) return {};
  const { serial_num: sn, product_class: productClass, aliasName } = point;
  const { devices = [] } = await _kestroDevList(network.mainDeviceUrl, network.kestroUserToken, { sn });
  return devices.find(({ serialNumber }) => serialNumber === sn) ?? { serialNumber: sn, productClass, aliasName };
};

/**
 * Returns the access point that the phone is on, and the type of the Wi-Fi. Never throws, and is ready when the speed
 * test ends.
 */
const findJoinedPoint = async (network: NetworkRecord): Promise<NetCheckSpotResult['connectApInfo']> => {
  const accessType = await getAccessType2().catch(() => '');
  const point = await withTimeout(readPoint(network), FIND_POINT_TIMEOUT_MS).catch((error) => {
    console.log('access point not found', `${error}`);
  });
  return { ...point, accessType };
};

/** `isListening`: the phone listens for other Wi-Fis, which may disturb its own. */
export type SpotStep = PhoneProgress & { isListening?: boolean };

/**
 * Measures the download, the upload and the interference where the phone is, and returns them. `tell` gets each step.
 * Throws with a text for the user if a test fails or the phone has left the network's Wi-Fi.
 */
export const measureSpot = async (
  network: NetworkRecord,
  signal: AbortSignal,
  tell: (step: SpotStep) => void,
  seconds = SECONDS_PER_WAY,
): Promise<Omit<NetCheckSpotResult, 'remark'>> => {
  const wifiAdvice = await missingWifi(network);
  if (wifiAdvice) throw new Error(wifiAdvice);
  const point = findJoinedPoint(network);
  const measure = async (way: 'download' | 'upload') => {
    tell({ way });
    const progress = (step: SpotStep) => tell({ ...step, way });
    // Without a name, the Wi-Fi isn't checked on the way, but once at the end.
    const { average } = await measureWay(way, '', signal, progress, seconds).catch((error) => {
      console.log(way, `${error}`);
      checkStop(signal);
      throw new Error(words(`${way}SpeedTestFailed`));
    });
    return average.toFixed(2);
  };
  const downloadSpeed = await measure('download');
  const { linkSpeed } = await readJoinedPoint();
  const uploadSpeed = await measure('upload');
  tell({ isListening: true });
  const interference = await answerOf('interfereTest', 'speed', interfereTest, SCAN_TIMEOUT_MS);
  const connectApInfo = await point;
  const hasLeftWifi = await missingWifi(network);
  const { signal: rssi } = await readJoinedPoint();
  checkStop(signal);
  if (hasLeftWifi) throw new Error(words('leftOnTheWay'));
  return {
    type: 'speedTest',
    endTime: Date.now(),
    downloadSpeed,
    uploadSpeed,
    negotiateRate: linkSpeed?.toFixed(2),
    throughput: linkSpeed ? (USABLE_LINK_SHARE * linkSpeed).toFixed(2) : undefined,
    rssi,
    isInterfereOk: interference?.isInterfereOk,
    scanResult: interference?.scanResult || '[]',
    connectApInfo,
  };
};
