import { formatMac } from '#/core/helpers/mac';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDeviceOui } from '#/services/device/measurement';

// Some alarms come as one packed line. These make several readable ones of it; a log that is written otherwise stays as it is.

type Network = NetworkRecord | null | undefined;
type Rebuilt = { warnLog: string; solution?: string };

export const alarmTypes = { dhcp: 12042, switchDhcp: 12040, controllers: 12122, cameraPort: 7012 };

const { t } = I18n;

/** What stands after `from`, up to `to` or the end. */
const between = (text: string, from: string, to: string) => text.split(from)[1]?.split(to)[0]?.trim() ?? '';

const timeOf = (network: Network, createTime: number | undefined) =>
  formatTimezoneTime(createTime, network?.timezone ?? null, 'String');

/** A numbered device with its lines under it. */
const block = (at: number, lines: string[]) =>
  [t('notice.multipleDhcpLogConflictDev', { num: at + 1 }), ...lines.map((line) => `\n    ${line}`), '\n'].join('');

const serverLines = async (mac: string, ip: string) => {
  const vendor = (await getDeviceOui(mac)) || t('common.unknow');
  return [`${t('notice.multipleDhcpLogConflictOui')}：${vendor}`, `MAC：${mac}`, `IP：${ip}`];
};

/** A switch has seen several DHCP servers. The cloud writes this in the application's language. */
export const rebuildLoqDhcpLog = async (network: Network, createTime: number | undefined, warnLog: string) => {
  const [sn = '', ...servers] = warnLog.split(t('notice.multipleDhcpLogLoqSplit'));
  if (!servers.length) return { warnLog };
  const title = t('notice.multipleDhcpLogLoqTitle', { sn: sn.trim(), time: timeOf(network, createTime) });
  const blocks: string[] = [];
  for (const [at, server] of servers.entries()) {
    const port = server.split(t('notice.multipleDhcpLogLoqFound'))[0]?.trim();
    const mac = formatMac(between(server, 'mac:', ' vlanId:')).toUpperCase();
    const lines = await serverLines(mac, between(server, 'ip:', ' mac'));
    blocks.push(block(at, [...lines, `${t('notice.multipleDhcpLogConflictPort')}：${port}`]));
  }
  return { warnLog: `${title}\n${blocks.join('')}` };
};

/** The network has several DHCP servers. */
export const rebuildDhcpLog = async (
  network: Network,
  warnType: number,
  createTime: number | undefined,
  warnLog: string,
): Promise<Rebuilt> => {
  if (warnType === alarmTypes.switchDhcp) return rebuildLoqDhcpLog(network, createTime, warnLog);
  const packed = warnLog.split('冲突:')[1];
  const servers = packed?.split(';').filter(Boolean);
  if (!servers?.length) return { warnLog };
  const blocks: string[] = [];
  for (const [at, server] of servers.entries()) {
    const mac = between(server, 'MAC:', ',IP').toUpperCase();
    blocks.push(block(at, await serverLines(mac, between(server, ',IP:', ',VLAN'))));
  }
  return {
    warnLog: `${t('notice.multipleDhcpLogTitle', { time: timeOf(network, createTime) })}\n${blocks.join('')}`,
    solution: t('notice.multipleDhcpSolution', { num: servers.length - 1 }),
  };
};

/** The network has several access controllers. */
export const rebuildAcConflictLog = async (
  network: Network,
  createTime: number | undefined,
  warnLog: string,
): Promise<Rebuilt> => {
  const controllers = warnLog.split('DeviceType:').slice(1);
  if (!controllers.length) return { warnLog };
  const blocks = controllers.map((one, at) =>
    block(at, [
      t('notice.multipleACDeviceType') + (one.split(',SN')[0] ?? ''),
      `SN：${between(one, 'SN:', ',IP:').toUpperCase()}`,
      `IP：${between(one, ',IP:', ';')}`,
      '',
    ]),
  );
  return {
    warnLog: `${t('notice.multipleACTitle', { time: timeOf(network, createTime) })}\n${blocks.join('')}`,
    solution: t('notice.multipleACSolution'),
  };
};
