import { atMainDevice } from '#/components/network/mainDeviceSession';
import { ipToLong, isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { gatewayOf } from '#/model/settings/deviceConfig';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { quotedJson, webcliCheckSetResult, webcliSendCommand } from '#/services/cloud/commandRelay';
import { settingLine } from '#/services/cloud/devCommands';
import {
  type AppPolicy,
  kestroDelAppBlockRule,
  kestroGetAppBlockRuleList,
  kestroGetSupportBlockAppTree,
  kestroSetAppBlockRule,
} from '#/services/device/appBlocking';
import { type DeviceResult, dataOf, type Host, type Sid } from '#/services/device/deviceCommand';

/** A rule as the gateway holds it. */
export type StoredPolicy = Omit<AppPolicy, 'func' | 'applist'> & { applist: string[] };

/** A kind of applications, or one of them. */
export type AppNode = { name: string; children?: AppNode[] };

const GET = 'dev_sta get -m content_audit';
const SET = 'dev_sta set -m content_audit';

/** Work on the network's gateway on site. The session of its main device is renewed when it has ended. */
const atGateway = <T>(network: NetworkRecord, work: (host: Host, sid: Sid) => Promise<DeviceResult<T>>): Promise<T> => {
  const { sn, host, sid } = gatewayOf(network);
  if (sn !== network.mainDeviceSn) return dataOf(work(host, sid));
  return atMainDevice(network, (url, session) => dataOf(work(url, session)));
};

const relay = (network: NetworkRecord, line: string) =>
  inGroup(network, () => webcliSendCommand([gatewayOf(network).sn ?? ''], [line], 30000));

const readInCloud = async <T>(network: NetworkRecord, func: string): Promise<T> => {
  const echo = await relay(network, `${GET} ${quotedJson({ func })}`);
  if (!Array.isArray(echo)) throw new Error(echo.msg);
  const [answer] = echo[0]?.cliResponseList ?? [];
  if (echo[0]?.status !== 'FINISH') throw new Error(I18n.t('sceneConfig.controlTimeout'));
  if (!answer?.rsp) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
  return answer.rsp;
};

type Read = typeof kestroGetAppBlockRuleList;

const reader =
  <T>(func: string, onSite: Read) =>
  async (network: NetworkRecord, fromNimbo: boolean): Promise<T[]> => {
    const answer = fromNimbo
      ? await readInCloud<{ list?: T[] }>(network, func)
      : await atGateway<{ list?: T[] }>(network, onSite);
    if (!answer) throw new Error(I18n.t('utils.deviceBusy'));
    return answer.list ?? [];
  };

export const readPolicies = reader<StoredPolicy>('ca_get_app_policy', kestroGetAppBlockRuleList);

/** The applications that the gateway can recognise, by kinds. */
export const readAppTree = reader<AppNode>('app_idy_get_app_tree', kestroGetSupportBlockAppTree);

const writeInCloud = async (network: NetworkRecord, record: object) => {
  const echo = await relay(network, settingLine(SET, record));
  if (!Array.isArray(echo)) throw new Error(echo.msg);
  const refused = echo[0]?.cliResponseList?.find(({ rsp }) => rsp?.code);
  if (echo[0]?.status !== 'FINISH' || refused) {
    throw new Error(refused?.rsp.msg || webcliCheckSetResult(echo).msgList.join('\n'));
  }
};

export const DEFAULT_RANGE = '192.168.110.1-192.168.110.255';
const EVERYBODY = '1.1.1.1-255.255.255.255';

const isEverybody = (name?: string) =>
  !!name && [I18n.t('appBlock.allIp'), I18n.t('appBlock.allIp', {}, 'en'), '所有IP'].includes(name);

export type PolicyEdit = { comment: string; applist: string[]; range: string; times: string };

/** A new rule, or one in place of `stored`. The gateway names a new one. */
export const savePolicy = (
  network: NetworkRecord,
  fromNimbo: boolean,
  { comment, applist, range, times }: PolicyEdit,
  stored?: StoredPolicy,
): Promise<unknown> => {
  // "All addresses" no longer names a narrower range.
  const isNarrowed = isEverybody(stored?.ip_name) && range !== EVERYBODY;
  const policy: AppPolicy = {
    ...(stored ? { app_group: stored.app_group, ip_name: isNarrowed ? undefined : stored.ip_name } : {}),
    applist,
    comment,
    enable: stored?.enable ?? '1',
    func: 'ca_set_app_policy',
    ip_group: stored?.ip_group ?? '',
    ip_slots: [range],
    policy: stored?.policy ?? '',
    time_mode: stored?.time_mode ?? 'calendar',
    tr_group: times,
    tr_slots: {},
  };
  if (fromNimbo) return writeInCloud(network, policy);
  return atGateway(network, (host, sid) => kestroSetAppBlockRule(host, sid, policy));
};

export const deletePolicy = (network: NetworkRecord, fromNimbo: boolean, { policy }: StoredPolicy): Promise<unknown> =>
  fromNimbo
    ? writeInCloud(network, { func: 'ca_del_app_policy', names: [policy] })
    : atGateway(network, (host, sid) => kestroDelAppBlockRule(host, sid, [policy]));

const timeKeys = ['common.workday', 'common.weekend', 'common.allTime'] as const;

/** What gateways write when they are set up in Chinese. */
const chinese: Record<string, (typeof timeKeys)[number]> = {
  工作日: 'common.workday',
  周末: 'common.weekend',
  所有时段: 'common.allTime',
};

/** The times that a rule can have, with their names in the current language. */
export const timeGroups = () => timeKeys.map((key) => I18n.t(key));

/** The name in the current language of the times that a rule has; as it stands when it is written in another one. */
export const timeGroupOf = (stored: string): string => {
  const key = timeKeys.find((one) => stored === I18n.t(one) || stored === I18n.t(one, {}, 'en')) ?? chinese[stored];
  return key ? I18n.t(key) : stored;
};

export const rangeOf = ({ ip_name, ip_slots }: StoredPolicy): string =>
  isEverybody(ip_name) ? EVERYBODY : (ip_slots?.[0] ?? DEFAULT_RANGE);

/** What is wrong with an address range; empty when nothing is. */
export const checkIpSegment = (range: string): string => {
  if (!range.includes('-')) return I18n.t('appBlock.inputIpExample');
  const [start = '', end = '', ...more] = range.split('-').map((ip) => ip.trim());
  if (!isValidIpAddress(start) || !isValidIpAddress(end) || more.length) return I18n.t('appBlock.ipFormatError');
  return ipToLong(end) < ipToLong(start) ? I18n.t('appBlock.ipAddrBeginEndError') : '';
};
