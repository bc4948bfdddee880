import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { formatDateTime } from '#/core/helpers/format';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { DeviceError, errorMessage } from '../DeviceError';
import type { Host, Sid } from '../deviceCommand';
import { nbGetWdsListAll, nbGetWdsListLite } from './bridgeLists';
import type { BridgeDetail, LinkQuality, ShortEntry, WdsPair, WdsPairDevice, WdsPairEntry } from './bridgeRecords';

/** The grade of a signal in dBm. */
export const getRssiQuality = (rssi: number): LinkQuality => {
  if (rssi < -72) return 'bad';
  return rssi < -65 ? 'good' : 'best';
};

const isFarEnd = ({ role }: Pick<WdsPairDevice, 'role'>) => `${role}`.toLowerCase() === 'cpe';

/**
 * Converts a wireless bridge in the devices' list, which has short field names, to what screens use. `currentSn`: the
 * bridge that the phone is connected to.
 */
const toPairDevice = (short: ShortEntry, currentSn: string | null): WdsPairDevice => {
  const rssi = Number(short.rs);
  const device: WdsPairDevice = {
    networkId: short.nid,
    networkName: short.nn,
    sn: short.sn,
    mac: short.mac,
    role: short.rl,
    userIp: short.ip,
    dev_type: short.dt,
    rssi: short.rs,
    tx_speed: short.ts,
    hostname: short.hn,
    connectTime: short.ct,
    channel: short.ch || null,
    linkQuality: 'best',
  };
  if (isFarEnd(device) && rssi) device.linkQuality = getRssiQuality(rssi);
  if (currentSn && short.sn === currentSn) device.isCurrentConnect = true;
  return device;
};

const byRole = (a: WdsPairDevice, b: WdsPairDevice) => Number(isFarEnd(a)) - Number(isFarEnd(b));

const worstQualityOf = (devices: WdsPairDevice[]): LinkQuality =>
  (['bad', 'good'] as const).find((quality) => devices.some(({ linkQuality }) => linkQuality === quality)) ?? 'best';

/** Returns how urgently a pair needs attention, as `WdsPair` says. */
const warnLevelOf = (devices: WdsPairDevice[]) => {
  if (devices.some(({ isCurrentConnect }) => isCurrentConnect)) return 1;
  if (devices.length < 2) return 2;
  return worstQualityOf(devices) === 'best' ? 100 : 3;
};

const pairOf = (entries: ShortEntry[], currentSn: string | null): WdsPair => {
  const deviceList = entries.map((entry) => toPairDevice(entry, currentSn)).sort(byRole);
  const linkSeconds = Math.max(0, ...deviceList.filter(isFarEnd).map(({ connectTime }) => Number(connectTime) || 0));
  return {
    deviceList,
    rssiQuality: deviceList.length < 2 ? 'bad' : worstQualityOf(deviceList),
    createTime: formatDateTime((getTimeStamp() - linkSeconds) * 1000, 'yyyy-MM-dd hh:mm'),
    warnLevel: warnLevelOf(deviceList),
  };
};

type Pairs<T> = { wdsList: T[]; totalNum: number };
type PairsResult<T> =
  ({ code: 0; msg?: undefined } & Pairs<T>) | { code: -1 | -2; msg: string; wdsList?: undefined; totalNum?: undefined };

const NO_LIST = -2;
const noList = (key: string) => new DeviceError(I18n.t(key), NO_LIST);
/** Whether a bridge has answered, but without a list of pairs. */
export const hasNoList = (error: unknown): error is DeviceError =>
  error instanceof DeviceError && error.code === NO_LIST;

/**
 * Returns the pairs of a bridge network, pairs with problems first. `currentSn`: the bridge that the phone is connected
 * to. Throws with `code` -2 if the bridge has no list.
 */
export const readBridgePairs = async (
  weburl: Host,
  sid: Sid,
  currentSn: string | null = null,
): Promise<Pairs<WdsPairEntry>> => {
  const { data } = await ensureSuccess(nbGetWdsListLite(weburl, sid, null, true));
  if (!data?.list_all) throw noList('netBridgeMng.noBridgeInformationFound');
  const pairs = data.list_all.map(({ list_pair }) => pairOf(list_pair ?? [], currentSn));
  return {
    wdsList: pairs.sort((a, b) => a.warnLevel - b.warnLevel).map((list_pair) => ({ list_pair })),
    totalNum: pairs.reduce((sum, { deviceList }) => sum + deviceList.length, 0),
  };
};

/** Returns the pairs in the bridge's own order, with all that it knows of each bridge. */
export const readBridgeDetails = async (weburl: Host, sid: Sid): Promise<Pairs<{ list_pair: BridgeDetail[] }>> => {
  const { list_all, total = 0 } = (await nbGetWdsListAll(weburl, sid, null, true)) || {};
  if (!list_all) throw noList('netBridgeMng.noBridgingDeviceFound');
  return { wdsList: list_all, totalNum: total };
};

const asResult = async <T>(read: Promise<Pairs<T>>): Promise<PairsResult<T>> => {
  try {
    return { code: 0, ...(await read) };
  } catch (error) {
    return { code: hasNoList(error) ? NO_LIST : -1, msg: errorMessage(error) };
  }
};

/** These two return a failure as a result, instead of throwing it. */
export const getWdsListInfoLite = (...args: Parameters<typeof readBridgePairs>) => asResult(readBridgePairs(...args));
export const getWdsListInfo = (weburl: Host, sid: Sid) => asResult(readBridgeDetails(weburl, sid));
