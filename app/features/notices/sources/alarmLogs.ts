import { formatMac } from '#/core/helpers/mac';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDeviceOui } from '#/services/device/measurement';

// These make packed logs of alarms readable. Logs in another form stay as they are.

type Network = NetworkRecord | null | undefined;
type Rebuilt = { warnLog: string; solution?: string };

export const alarmTypes = { dhcp: 12042, switchDhcp: 12040, controllers: 12122, cameraPort: 7012 };

const { t } = I18n;

/** Returns the text between `from` and `to`, or up to the end. */
const between = (text: string, from: string, to: string) => text.split(from)[1]?.split(to)[0]?.trim() ?? '';

const timeOf = (network: Network, createTime: number | undefined) =>
  formatTimezoneTime(createTime, network?.timezone ?? null, 'String');

/** Returns the text about one of several devices: its number, and its lines under it. */
const blockOf = (index: number, lines: string[]) =>
  [t('notice.multipleDhcpLogConflictDev', { num: index + 1 }), ...lines.map((line) => `\n    ${line}`), '\n'].join('');

const serverLines = async (mac: string, ip: string) => {
  const vendor = (await getDeviceOui(mac)) || t('common.unknow');
  return [labelled(t('notice.multipleDhcpLogConflictOui'), vendor), labelled('MAC', mac), labelled('IP', ip)];
};

/**
 * "SW1Port 3 found a DHCP server ip:10.0.0.9 mac:00005e005312 vlanId:1", in any language. The port is the last word
 * with a digit before the address; it may have no spaces around it.
 */
const switchLog = /([\w/.-]*\d[a-z]?)(?![\w/.-])[^:\d]*ip:(\S+) mac:([\da-f]{12})/gi;

/**
 * Returns a readable text for the alarm that a switch has seen several DHCP servers: each server with its maker,
 * addresses and port. The cloud writes the log in the user's language. A log in another form stays as it is.
 */
export const rebuildLoqDhcpLog = async (network: Network, createTime: number | undefined, warnLog: string) => {
  const servers = [...warnLog.matchAll(switchLog)];
  if (!servers.length) return { warnLog };
  // The next word follows the serial number without a space, and may begin with a capital letter.
  const sn = /^\s*([A-Z\d]*)(?![a-z\u00df-\u024f\u1e00-\u1eff])/.exec(warnLog)?.[1];
  const title = t('notice.multipleDhcpLogLoqTitle', { sn, time: timeOf(network, createTime) });
  const blocks: string[] = [];
  for (const [index, [, port, ip = '', mac = '']] of servers.entries()) {
    const lines = await serverLines(formatMac(mac).toUpperCase(), ip);
    blocks.push(blockOf(index, [...lines, labelled(t('notice.multipleDhcpLogConflictPort'), port)]));
  }
  return { warnLog: `${title}\n${blocks.join('')}` };
};

/**
 * Returns a readable text for the alarm that a network has several DHCP servers: each server with its maker and
 * addresses, and what to do. A log in another form stays as it is.
 */
export const rebuildDhcpLog = async (
  network: Network,
  warnType: number,
  createTime: number | undefined,
  warnLog: string,
): Promise<Rebuilt> => {
  if (warnType === alarmTypes.switchDhcp) return rebuildLoqDhcpLog(network, createTime, warnLog);
  const serverText = warnLog.split('冲突:')[1];
  const servers = serverText?.split(';').filter(Boolean);
  if (!servers?.length) return { warnLog };
  const blocks: string[] = [];
  for (const [index, server] of servers.entries()) {
    const mac = between(server, 'MAC:', ',IP').toUpperCase();
    blocks.push(blockOf(index, await serverLines(mac, between(server, ',IP:', ',VLAN'))));
  }
  return {
    warnLog: `${t('notice.multipleDhcpLogTitle', { time: timeOf(network, createTime) })}\n${blocks.join('')}`,
    // All but one have to be switched off.
    solution: t('notice.multipleDhcpSolution', { num: servers.length - 1 }),
  };
};

/**
 * Returns a readable text for the alarm that a network has several access controllers: each with its model and
 * addresses, and what to do. A log in another form stays as it is.
 */
export const rebuildAcConflictLog = async (
  network: Network,
  createTime: number | undefined,
  warnLog: string,
): Promise<Rebuilt> => {
  const controllers = warnLog.split('DeviceType:').slice(1);
  if (!controllers.length) return { warnLog };
  const blocks = controllers.map((controller, index) =>
    blockOf(index, [
      labelled(t('notice.multipleACDeviceType'), controller.split(',SN')[0] ?? ''),
      labelled('SN', between(controller, 'SN:', ',IP:').toUpperCase()),
      labelled('IP', between(controller, ',IP:', ';')),
      '',
    ]),
  );
  return {
    warnLog: `${t('notice.multipleACTitle', { time: timeOf(network, createTime) })}\n${blocks.join('')}`,
    solution: t('notice.multipleACSolution'),
  };
};
