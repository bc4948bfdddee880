import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { fieldsOf, fromGateway, lineFields, tagOf, toGateway } from '#/model/wan/lineFields';
import type { WanConfig } from '#/model/wan/WanConfig';
import type { LanEntry, WanLine } from '#/services/device/wanLan';
import type { WirelessConfig } from '#/services/device/wireless';

/** "WAN", "WAN1", "WAN2" … */
export const lineName = (index: number) => `WAN${index || ''}`;

/** A gateway's line as its form shows it. */
export const configOf = (line: WanLine = {}, index = 0): WanConfig => {
  const { proto, tag, vlanid } = line;
  return {
    wanName: lineName(index),
    proto: proto === 'pppoe' || proto === 'static' ? proto : 'dhcp',
    ...fromGateway(line),
    vlanTagging: tag ? tag === '1' : !!vlanid,
    vlanId: `${vlanid ?? ''}`,
  };
};

export const shownFields = ['proto', ...lineFields, 'vlanTagging', 'vlanId'] as const;

export const isSameConfig = (a: WanConfig, b: WanConfig) => shownFields.every((name) => a[name] === b[name]);

/** Whether the user leaves a line as it was. `before`: the lines when the form opened. */
export const isKeptLine = (line: WanConfig, before: WanConfig[]) =>
  before.some((oldLine) => oldLine.wanName === line.wanName && isSameConfig(oldLine, line));

/**
 * Applies what the user has changed since `before` to the line; all else stays as it is now. If he has edited an
 * account, the line dials in again, even if another user has changed its type meanwhile.
 */
export const withConfig = (line: WanLine, after: WanConfig, before: WanConfig, mayTag: boolean): WanLine => {
  const changedFields = shownFields.filter((name) => after[name] !== before[name]);
  if (!changedFields.length) return line;
  const currentConfig = configOf(line);
  const protocolFields = fieldsOf(after.proto);
  const hasEditedAccount = protocolFields.some((name) => changedFields.includes(name));
  const takenFields =
    hasEditedAccount && currentConfig.proto !== after.proto
      ? [...changedFields, 'proto' as const, ...protocolFields]
      : changedFields;
  const config = { ...currentConfig, ...Object.fromEntries(takenFields.map((name) => [name, after[name]])) };
  const needsTag = mayTag && (currentConfig.vlanTagging || config.vlanTagging);
  return { ...line, proto: config.proto, ...toGateway(config), ...(needsTag && tagOf(config)) };
};

/** What the lines may conflict with. */
export type LineSurroundings = {
  lan?: LanEntry[];
  /** Ranges that the gateway itself doesn't know. */
  vlans?: LanEntry[];
  wireless?: WirelessConfig;
  /** Whether a line may carry a VLAN tag. */
  mayTag?: boolean;
};

/** Returns why a line conflicts with the network's own ranges, or undefined if it doesn't. */
const conflictOf = (line: WanConfig, { lan = [], vlans = [], wireless, mayTag }: LineSurroundings) => {
  const { wanName: wan = '', proto, ip = '', mask = '', vlanTagging, vlanId } = line;
  if (mayTag && vlanTagging && vlanId) {
    const isUsedByLan = lan.some(({ vlanid }) => `${vlanid}` === vlanId);
    if (isUsedByLan) return I18n.t('createNet.vlanUsedByLan', { wan, vlan: vlanId });
    const isUsedByWifi = wireless?.ssidList?.some((ssid) => `${ssid.vlanId}` === vlanId);
    if (isUsedByWifi) return I18n.t('createNet.vlanUsedByWiFi', { wan, vlan: vlanId });
  }
  if (proto !== 'static') return undefined;
  const overlappingLan = [...lan, ...vlans].find(({ ipaddr = '', netmask = '' }) =>
    isRepeatIPAddress(ip, mask, ipaddr, netmask),
  );
  return overlappingLan && I18n.t('createNet.lineInLan', { wan, address: overlappingLan.ipaddr });
};

/**
 * Returns why the settings of the Internet lines are wrong, or conflict with each other or with the network's own
 * address ranges. Undefined if they are right. Lines that are unchanged since `before` work already.
 */
export const lineFault = (
  lines: WanConfig[],
  surroundings: LineSurroundings,
  before: WanConfig[] = [],
): string | undefined => {
  const unchangedNames = lines.filter((line) => isKeptLine(line, before)).map(({ wanName }) => wanName);
  const isUnchanged = (wanName: string) => unchangedNames.includes(wanName);

  const names = lines.map(({ wanName = '' }) => wanName);
  const wanConfigMap = Object.fromEntries(lines.map((line) => [line.wanName, line]));
  const entries = { wanConfigMap, isSupportWanTag: surroundings.mayTag ?? false };
  const { isValid, msg } = checkWanLines(names, entries, undefined, isUnchanged);
  if (!isValid) return msg;

  for (const line of lines) {
    const conflict = isUnchanged(line.wanName ?? '') ? undefined : conflictOf(line, surroundings);
    if (conflict) return conflict;
  }
  return undefined;
};
