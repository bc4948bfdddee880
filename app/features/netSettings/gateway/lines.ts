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

/**
 * Applies what the user has changed since `before` to the line; all else stays as it is now. If he has edited an account, the
 * line dials in again, even if another user has changed its type meanwhile.
 */
export const withConfig = (line: WanLine, entered: WanConfig, before: WanConfig, mayTag: boolean): WanLine => {
  const changed = shownFields.filter((name) => entered[name] !== before[name]);
  if (!changed.length) return line;
  const currentLine = configOf(line);
  const protocolFields = fieldsOf(entered.proto);
  const isOther = currentLine.proto !== entered.proto && protocolFields.some((name) => changed.includes(name));
  const taken = isOther ? [...changed, 'proto' as const, ...protocolFields] : changed;
  const config = { ...currentLine, ...Object.fromEntries(taken.map((name) => [name, entered[name]])) };
  const isTagged = currentLine.vlanTagging || config.vlanTagging;
  return { ...line, proto: config.proto, ...toGateway(config), ...(mayTag && isTagged && tagOf(config)) };
};

export type LineSurroundings = {
  lan?: LanEntry[];
  /** Ranges that the gateway itself doesn't know. */
  vlans?: LanEntry[];
  wireless?: WirelessConfig;
  /** Whether a line may carry a VLAN tag. */
  mayTag?: boolean;
};

/**
 * Returns why the lines conflict with each other or with the network's own ranges, or undefined if they don't. Lines that are
 * unchanged since `before` work already.
 */
export const lineFault = (
  lines: WanConfig[],
  { lan = [], vlans = [], wireless, mayTag = false }: LineSurroundings,
  before: WanConfig[] = [],
): string | undefined => {
  const names = lines.map(({ wanName = '' }) => wanName);
  const wanConfigMap = Object.fromEntries(lines.map((line) => [line.wanName, line]));
  const keptLines = lines.filter((line) =>
    before.some((otherLine) => otherLine.wanName === line.wanName && isSameConfig(otherLine, line)),
  );
  const isKept = (wan: string) => keptLines.some(({ wanName }) => wanName === wan);
  const { isValid, msg } = checkWanLines(names, { wanConfigMap, isSupportWanTag: mayTag }, undefined, isKept);
  if (!isValid) return msg;
  for (const { wanName: wan = '', proto, ip = '', mask = '', vlanTagging, vlanId } of lines) {
    if (isKept(wan)) continue;
    const vlan = mayTag && vlanTagging ? vlanId : undefined;
    if (vlan && lan.some(({ vlanid }) => `${vlanid}` === vlan)) return I18n.t('createNet.vlanUsedByLan', { wan, vlan });
    if (vlan && wireless?.ssidList?.some((ssid) => `${ssid.vlanId}` === vlan)) {
      return I18n.t('createNet.vlanUsedByWiFi', { wan, vlan });
    }
    const meets = ({ ipaddr = '', netmask = '' }: LanEntry) => isRepeatIPAddress(ip, mask, ipaddr, netmask);
    const inside = proto === 'static' && [...lan, ...vlans].find(meets);
    if (inside) return I18n.t('createNet.lineInLan', { wan, address: inside.ipaddr });
  }
  return undefined;
};
