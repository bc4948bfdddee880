import { poll } from '#/core/helpers/poll';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import {
  type KovWan,
  kovGetDns,
  kovGetInterfaceInfo,
  kovGetInterfaceMap,
  kovSetLanInfo,
  kovSetWanInfo,
  type LanInterface,
  type PortLabel,
  type WanInterface,
} from '#/services/device/kov/interfaces';
import type { KovReply } from '#/services/device/kov/kovCall';
import {
  assumeWanLines,
  type EgressNetwork,
  type IntfConflictCheck,
  type LanConfig,
  type WanConfig,
  type WanRequest,
  type WanResult,
  type WanState,
} from './WanConfig';

const FROM_SLASH_ON = /\/.*$/s;
const UP_TO_SLASH = /^[^/]*\//;

const byField =
  <K extends string>(key: K) =>
  (a: { [key in K]?: string }, b: { [key in K]?: string }) =>
    (a[key] ?? '') < (b[key] ?? '') ? -1 : 1;

/** What the panel calls the port; a port that can be either has two names, "LAN3/WAN1". */
const labelOf = (labels: PortLabel[], ...interfaces: (string | undefined)[]) =>
  labels.find(({ name }) => interfaces.includes(name.replace('\\', '')))?.des;

/** Returns the Internet lines, sorted by name. Ports that aren't Internet lines now follow at the end. */
const wanLinesOf = (wan: WanInterface[], labels: PortLabel[], dns: string): WanConfig[] => {
  const lines = new Map<string, WanConfig>();
  for (const { type: proto, name, ip, mask, nexthop: gateway, relate, username, password } of wan) {
    const wanName = labelOf(labels, name, relate || undefined)?.replace(UP_TO_SLASH, '');
    // A dialer stands for the port under it.
    if (wanName === undefined || lines.get(wanName)?.relate) continue;
    lines.set(wanName, { proto, name, ip, mask, gateway, dns, relate, username, password, wanName });
  }
  const allLines = [...lines.values()].sort(byField('wanName'));
  const isWan = ({ wanName = '' }: WanConfig) => wanName.startsWith('WAN');
  return [...allLines.filter(isWan), ...allLines.filter((line) => !isWan(line))];
};

const lanLinesOf = (lan: LanInterface[], labels: PortLabel[]): LanConfig[] => {
  const lines = new Map<string, LanConfig>();
  for (const { name, ip, mask, lineStatus } of lan) {
    const lanName = labelOf(labels, name)?.replace(FROM_SLASH_ON, '');
    if (lanName !== undefined) {
      lines.set(lanName, { name, ip, mask, lineStatus, lanName, isSelected: lanName === 'LAN0' });
    }
  }
  return [...lines.values()].sort(byField('lanName'));
};

type Lines = { wanConfig: WanConfig[]; lanConfig: LanConfig[] };

const readLines = async ({ localIp = '', kestroSid = '' }: DeviceRecord): Promise<KovReply<Lines>> => {
  const { code, msg, data } = await kovGetInterfaceInfo(localIp, kestroSid);
  if (code !== 0 || !data?.wan || !data.lan) return { code: code || -1, msg };
  const labels = await kovGetInterfaceMap(localIp, kestroSid);
  if (!labels.listUp) return { code: labels.code || -1, msg: labels.msg };
  const dns = await kovGetDns(localIp, kestroSid);
  const lines = {
    wanConfig: wanLinesOf(data.wan, labels.listUp, dns),
    lanConfig: lanLinesOf(data.lan, labels.listUp),
  };
  return { code: 0, data: lines };
};

/** The lines of the command-line router at the exit. With `skipRead` it is not asked, and the result is empty. */
export const getKovInterfaceList = async ({ routeDevice }: EgressNetwork, skipRead = false): Promise<WanState> => {
  if (skipRead || !routeDevice) return {};
  const { data } = await readLines(routeDevice);
  const { wanConfig, lanConfig } = data ?? { wanConfig: assumeWanLines(), lanConfig: [] };
  const wan = wanConfig.map((config, index) => ({
    name: config.wanName ?? '',
    index,
    expand: config.proto !== 'none',
    intfName: config.name,
    config,
  }));
  if (wan[0] && !wan.some(({ expand }) => expand)) wan[0].expand = true;
  return { wanRouteList: [{ wan, expand: false }], wanConfig, lanConfig };
};

/** Whether the line already is as the user wants it. A name server that was left empty stays as it is. */
const isSame = (currentLine: WanConfig, wantedLine: WanConfig) => {
  const { proto, user, password, ip, mask, gateway, dns } = wantedLine;
  if (currentLine.proto !== proto) return false;
  if (proto === 'pppoe') return currentLine.username === user && currentLine.password === password;
  if (proto !== 'static') return true;
  const isSameServer = !dns || currentLine.dns === dns;
  return currentLine.ip === ip && currentLine.mask === mask && currentLine.gateway === gateway && isSameServer;
};

/** Returns the line as the router takes it. */
const toKovWan = ({ proto, user, password, ip, mask, gateway, dns }: WanConfig): KovWan => {
  if (proto === 'pppoe') return { proto, username: user, password };
  if (proto === 'static') return { proto, ipaddr: ip, netmask: mask, gateway, dns };
  return { proto: proto as KovWan['proto'] };
};

const ANSWER_POLL = { every: 1000, tries: 15 };
const SESSION_ENDED = 401;

/**
 * Sets up the Internet lines of a router that is configured by command lines, as the user has entered them. Writes only
 * those that differ. `checkIntfConflict` in the result says which kinds of lines have to be checked afterwards.
 */
export const configKovNetwork = async (
  routeDevice: DeviceRecord,
  { wanConfigMap, wanRouteList }: Pick<WanRequest, 'wanConfigMap' | 'wanRouteList'>,
): Promise<WanResult> => {
  const linesInUse = wanRouteList?.[0]?.wan ?? [];
  const configuredNames = linesInUse.map(({ name }) => name).filter((name) => wanConfigMap[name]);
  if (!configuredNames.length) return { code: 0, msg: '' };
  // An earlier attempt may have changed the lines, and with them the names of their interfaces.
  const { code, msg = '', data } = await readLines(routeDevice);
  if (!data) return { code, msg };
  const changedLines: Record<string, KovWan> = {};
  const checkIntfConflict: IntfConflictCheck = {};
  for (const currentLine of data.wanConfig) {
    const { wanName = '', name: intfName = '' } = currentLine;
    const wantedLine = configuredNames.includes(wanName) && wanConfigMap[wanName];
    if (!wantedLine || isSame(currentLine, wantedLine)) continue;
    changedLines[intfName] = { intfName, ...toKovWan(wantedLine) };
    if (wantedLine.proto === 'dhcp') checkIntfConflict.isNeedCheckDhcp = true;
    if (wantedLine.proto === 'pppoe') checkIntfConflict.isNeedCheckPppoe = true;
  }
  if (!Object.keys(changedLines).length) return { code: 0, msg: '' };
  const { localIp = '', kestroSid = '' } = routeDevice;
  const reply = await kovSetWanInfo(localIp, kestroSid, changedLines);
  // The router is busy with the change for a moment.
  const readLine = () => kovGetInterfaceInfo(localIp, kestroSid);
  await poll(readLine, (answer) => [0, SESSION_ENDED].includes(answer.code), ANSWER_POLL);
  return { ...reply, msg: reply.msg ?? '', checkIntfConflict };
};

export const configKovLanNetwork = (
  { localIp = '', kestroSid = '' }: DeviceRecord,
  { lanConfigMap }: { lanConfig?: LanConfig[]; lanConfigMap: Record<string, Pick<LanConfig, 'ip' | 'mask' | 'name'>> },
) => kovSetLanInfo(localIp, kestroSid, lanConfigMap);
