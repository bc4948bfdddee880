import { atMainDevice } from '#/components/network/mainDeviceSession';
import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { WrongPassword } from '#/model/onSite/deviceAccess';
import { openUnasked } from '#/model/onSite/knownPasswords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { wifi } from '#/platform/wifi';
import { kestroApListUrl } from '#/services/device/deviceLists';
import { getDirectConnectApInfo } from '#/services/device/directConnect';
import { interfereTest } from '#/services/device/measurement';
import { checkWifiConnect, getAccessType2 } from '#/services/device/phoneWifi';
import { answerOf } from '../speed/answerOf';
import { measureWay, type PhoneProgress } from '../speed/measurePhone';
import { checkStop } from '../speed/Stopped';
import type { NetCheckSpotResult } from './NetCheckTest';

const SECONDS = 10;
const LOGIN_TIME = 10000;
const SCAN_TIME = 15000;
const REFUSED = -2;
/** How much of a link's speed reaches the phone. */
const CARRIED = 0.65;

/** The access point that the phone is on, as the main device lists it. */
const findPoint = async (network: NetworkRecord): Promise<NetCheckSpotResult['connectApInfo']> => {
  try {
    const login = openUnasked(network, `joined to ${network.lnid}`, async (kestroPassword) => {
      const reply = await getDirectConnectApInfo({ ...network, kestroPassword });
      if (reply.code === REFUSED) throw new WrongPassword(reply.msg);
      return reply;
    });
    const mac = (await withTimeout(login, LOGIN_TIME))?.apInfo?.sys_mac;
    if (!mac) return {};
    const query = { page: 1, size: 20, mac };
    const { list } = await atMainDevice(network, (host, sid) => kestroApListUrl(host, sid, query));
    return { ...list[0], accessType: await getAccessType2() };
  } catch (error) {
    console.log('access point not found', `${error}`);
    return {};
  }
};

export type SpotStep = PhoneProgress & { isListening?: boolean };

const words = (key: string) => new Error(I18n.t(`NetCheck.${key}`));

/** Download, upload and interference where the phone is. Fails with a text for the user, also when it has left the Wi-Fi. */
export const measureSpot = async (
  network: NetworkRecord,
  signal: AbortSignal,
  tell: (step: SpotStep) => void,
  seconds = SECONDS,
): Promise<Omit<NetCheckSpotResult, 'remark'>> => {
  const point = findPoint(network);
  const measure = async (way: 'download' | 'upload') => {
    tell({ way });
    const progress = (step: SpotStep) => tell({ ...step, way });
    const { average } = await measureWay(way, '', signal, progress, seconds).catch((error) => {
      console.log(way, `${error}`);
      checkStop(signal);
      throw words(`${way}SpeedTestFailed`);
    });
    return average.toFixed(2);
  };
  const downloadSpeed = await measure('download');
  const linkSpeed = await wifi.getCurrentLinkSpeed().catch(() => 0);
  const uploadSpeed = await measure('upload');
  tell({ isListening: true });
  const heard = await answerOf('interfereTest', 'speed', interfereTest, SCAN_TIME);
  const connectApInfo = await point;
  const { success } = await checkWifiConnect(network.ssidList, network.mainSsid);
  const rssi = await wifi.getCurrentSignalStrength();
  checkStop(signal);
  if (!success) throw words('leftOnTheWay');
  return {
    type: 'speedTest',
    endTime: Date.now(),
    downloadSpeed,
    uploadSpeed,
    negotiateRate: linkSpeed.toFixed(2),
    throughput: (CARRIED * linkSpeed).toFixed(2),
    rssi,
    isInterfereOk: heard?.isInterfereOk,
    scanResult: heard?.scanResult || '[]',
    connectApInfo,
  };
};
