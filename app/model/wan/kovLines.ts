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
  type EgressNetwork,
  type IntfConflictCheck,
  type LanConfig,
  type WanConfig,
  type WanRequest,
  type WanResult,
  type WanState,
  withoutReading,
} from './WanConfig';

const FROM_SLASH_ON = /\/.*$/s;
const UP_TO_SLASH = /^[^/]*\//;

const byName =
  <K extends string>(key: K) =>
  (a: { [key in K]?: string }, b: { [key in K]?: string }) =>
    (a[key] ?? '') < (b[key] ?? '') ? -1 : 1;

/** What the panel calls the port; a port that can be either has two names, "LAN3/WAN1". */
const labelOf = (labels: PortLabel[], ...interfaces: (string | undefined)[]) =>
  labels.find(({ name }) => interfaces.includes(name.replace('\\', '')))?.des;

const wanLines = (wan: WanInterface[], labels: PortLabel[], dns: string): WanConfig[] => {
  const lines = new Map<string, WanConfig>();
  for (const { type: proto, name, ip, mask, nexthop: gateway, relate, username, password } of wan) {
    const wanName = labelOf(labels, name, relate || undefined)?.replace(UP_TO_SLASH, '');
    // A dialer stands for the port under it.
    if (wanName === undefined || lines.get(wanName)?.relate) continue;
    lines.set(wanName, { proto, name, ip, mask, gateway, dns, relate, username, password, wanName });
  }
  const allLines = [...lines.values()].sort(byName('wanName'));
  const isWan = ({ wanName = '' }: WanConfig) => wanName.startsWith('WAN');
  return [...allLines.filter(isWan), ...allLines.filter((line) => !isWan(line))];
};

const lanLines = (lan: LanInterface[], labels: PortLabel[]): LanConfig[] => {
  const lines = new Map<string, LanConfig>();
  for (const { name, ip, mask, lineStatus } of lan) {
    const lanName = labelOf(labels, name)?.replace(FROM_SLASH_ON, '');
    if (lanName !== undefined) {
      lines.set(lanName, { name, ip, mask, lineStatus, lanName, isSelected: lanName === 'LAN0' });
    }
  }
  return [...lines.values()].sort(byName('lanName'));
};

type Lines = { wanConfig: WanConfig[]; lanConfig: LanConfig[] };

const readLines = async ({ localIp = '', kestroSid = '' }: DeviceRecord): Promise<KovReply<Lines>> => {
  const { code, msg, data } = await kovGetInterfaceInfo(localIp, kestroSid);
  if (code !== 0 || !data?.wan || !data.lan) return { code: code || -1, msg };
  const labels = await kovGetInterfaceMap(localIp, kestroSid);
  if (!labels.listUp) return { code: labels.code || -1, msg: labels.msg };
  const dns = await kovGetDns(localIp, kestroSid);
  const lines = {
    wanConfig: wanLines(data.wan, labels.listUp, dns),
    lanConfig: lanLines(data.lan, labels.listUp),
  };
  return { code: 0, data: lines };
};

/** The lines of the command-line router at the exit. With `skipRead` it is not asked, and the result is empty. */
export const getKovInterfaceList = async ({ routeDevice }: EgressNetwork, skipRead = false): Promise<WanState> => {
  if (skipRead || !routeDevice) return {};
  const { data } = await readLines(routeDevice);
  const { wanConfig, lanConfig } = data ?? { wanConfig: withoutReading(), lanConfig: [] };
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

/** A name server that was left empty stays as it is. */
const isSame = (currentLine: WanConfig, wantedLine: WanConfig) => {
  if (currentLine.proto !== wantedLine.proto) return false;
  if (wantedLine.proto === 'static') {
    const isSameServer = !wantedLine.dns || wantedLine.dns === currentLine.dns;
    return (
      (['ip', 'mask', 'gateway'] as const).every((field) => currentLine[field] === wantedLine[field]) && isSameServer
    );
  }
  return (
    wantedLine.proto !== 'pppoe' ||
    (wantedLine.user === currentLine.username && wantedLine.password === currentLine.password)
  );
};

const written = ({ proto, user, password, ip, mask, gateway, dns }: WanConfig): KovWan => {
  if (proto === 'pppoe') return { proto, username: user, password };
  if (proto === 'static') return { proto, ipaddr: ip, netmask: mask, gateway, dns };
  return { proto: proto as KovWan['proto'] };
};

const ANSWER_POLL = { every: 1000, tries: 15 };
const SESSION_ENDED = 401;

/** Sets those of the router's internet lines that are to change. */
export const configKovNetwork = async (
  routeDevice: DeviceRecord,
  { wanConfigMap, wanRouteList }: Pick<WanRequest, 'wanConfigMap' | 'wanRouteList'>,
): Promise<WanResult> => {
  const names = (wanRouteList?.[0]?.wan ?? []).map(({ name }) => name).filter((name) => wanConfigMap[name]);
  if (!names.length) return { code: 0, msg: '' };
  // An earlier attempt may have changed the lines, and with them the names of their interfaces.
  const { code, msg = '', data } = await readLines(routeDevice);
  if (!data) return { code, msg };
  const lines: Record<string, KovWan> = {};
  const checkIntfConflict: IntfConflictCheck = {};
  for (const currentLine of data.wanConfig) {
    const wanted = names.includes(currentLine.wanName ?? '') && wanConfigMap[currentLine.wanName ?? ''];
    if (!wanted || isSame(currentLine, wanted)) continue;
    const intfName = currentLine.name ?? '';
    lines[intfName] = { intfName, ...written(wanted) };
    if (wanted.proto === 'dhcp') checkIntfConflict.isNeedCheckDhcp = true;
    if (wanted.proto === 'pppoe') checkIntfConflict.isNeedCheckPppoe = true;
  }
  if (!Object.keys(lines).length) return { code: 0, msg: '' };
  const { localIp = '', kestroSid = '' } = routeDevice;
  const reply = await kovSetWanInfo(localIp, kestroSid, lines);
  // The router is busy with the change for a moment.
  const look = () => kovGetInterfaceInfo(localIp, kestroSid);
  await poll(look, (seen) => [0, SESSION_ENDED].includes(seen.code), ANSWER_POLL);
  return { ...reply, msg: reply.msg ?? '', checkIntfConflict };
};

export const configKovLanNetwork = (
  { localIp = '', kestroSid = '' }: DeviceRecord,
  { lanConfigMap }: { lanConfig?: LanConfig[]; lanConfigMap: Record<string, Pick<LanConfig, 'ip' | 'mask' | 'name'>> },
) => kovSetLanInfo(localIp, kestroSid, lanConfigMap);
