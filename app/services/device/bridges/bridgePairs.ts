import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { formatDateTime } from '#/core/helpers/format';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { DeviceError, errorMessage } from '../DeviceError';
import type { Host, Sid } from '../deviceCommand';
import { nbGetWdsListAll, nbGetWdsListLite } from './bridgeLists';
import type { BridgeDetail, LinkQuality, ShortEntry, WdsPair, WdsPairDevice, WdsPairEntry } from './bridgeRecords';

/** The grade of a signal in dBm. */
export const getRssiQuality = (rssi: number): LinkQuality => (rssi < -72 ? 'bad' : rssi < -65 ? 'good' : 'best');

const isFarEnd = ({ role }: Pick<WdsPairDevice, 'role'>) => `${role}`.toLowerCase() === 'cpe';

const expand = (short: ShortEntry, currentSn: string | null): WdsPairDevice => {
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

const worst = (devices: WdsPairDevice[]): LinkQuality =>
  (['bad', 'good'] as const).find((grade) => devices.some(({ linkQuality }) => linkQuality === grade)) ?? 'best';

const pairOf = (entries: ShortEntry[], currentSn: string | null): WdsPair => {
  const deviceList = entries.map((entry) => expand(entry, currentSn)).sort(byRole);
  const age = Math.max(0, ...deviceList.filter(isFarEnd).map(({ connectTime }) => Number(connectTime) || 0));
  const isAlone = deviceList.length < 2;
  const rssiQuality = isAlone ? 'bad' : worst(deviceList);
  const isCurrent = deviceList.some(({ isCurrentConnect }) => isCurrentConnect);
  return {
    deviceList,
    rssiQuality,
    createTime: formatDateTime((getTimeStamp() - age) * 1000, 'yyyy-MM-dd hh:mm'),
    warnLevel: isCurrent ? 1 : isAlone ? 2 : rssiQuality === 'best' ? 100 : 3,
  };
};

type Pairs<T> = { wdsList: T[]; totalNum: number };
type Listed<T> =
  ({ code: 0; msg?: undefined } & Pairs<T>) | { code: -1 | -2; msg: string; wdsList?: undefined; totalNum?: undefined };

const NO_LIST = -2;
const noList = (key: string) => new DeviceError(I18n.t(key), NO_LIST);
/** Whether a bridge has answered, but without a list of pairs. */
export const hasNoList = (error: unknown): error is DeviceError =>
  error instanceof DeviceError && error.code === NO_LIST;

/**
 * Returns the pairs of a bridge network, pairs with problems first. `currentSn`: the bridge that the phone is connected to.
 * Throws with `code` -2 if the bridge has no list.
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

/** The same pairs in the bridge's order, with all that it knows of each bridge. */
export const readBridgeDetails = async (weburl: Host, sid: Sid): Promise<Pairs<{ list_pair: BridgeDetail[] }>> => {
  const { list_all, total = 0 } = (await nbGetWdsListAll(weburl, sid, null, true)) || {};
  if (!list_all) throw noList('netBridgeMng.noBridgingDeviceFound');
  return { wdsList: list_all, totalNum: total };
};

const asResult = async <T>(read: Promise<Pairs<T>>): Promise<Listed<T>> => {
  try {
    return { code: 0, ...(await read) };
  } catch (error) {
    return { code: hasNoList(error) ? NO_LIST : -1, msg: errorMessage(error) };
  }
};

/** These two return a failure as a result, instead of throwing it. */
export const getWdsListInfoLite = (...args: Parameters<typeof readBridgePairs>) => asResult(readBridgePairs(...args));
export const getWdsListInfo = (weburl: Host, sid: Sid) => asResult(readBridgeDetails(weburl, sid));
