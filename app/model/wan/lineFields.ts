import type { WanLine } from '#/services/device/wanLan';
import type { WanConfig } from './WanConfig';

/** What each kind of Internet line needs: as forms call it, and as gateways do. A new field begins here. */
const kinds = {
  pppoe: { user: 'username', password: 'password' },
  static: { ip: 'ipaddr', mask: 'netmask', gateway: 'gateway', dns: 'dns' },
} as const;

export type LineField = { [K in keyof typeof kinds]: keyof (typeof kinds)[K] }[keyof typeof kinds];

const pairsOf = (kind: object = {}) => Object.entries(kind) as [LineField, keyof WanLine][];
const ofKind = (proto = '') => pairsOf(kinds[proto as keyof typeof kinds]);
const all = Object.values(kinds).flatMap(pairsOf);

export const lineFields = all.map(([field]) => field);

export const fieldsOf = (proto?: string): LineField[] => ofKind(proto).map(([field]) => field);

/** What a form holds, as the gateway is told it. */
export const toGateway = (config: WanConfig): WanLine =>
  Object.fromEntries(ofKind(config.proto).map(([field, name]) => [name, config[field]]));

/** What the gateway tells of a line, as a form begins with it. */
export const fromGateway = (line: WanLine) =>
  Object.fromEntries(all.map(([field, name]) => [field, line[name] ?? ''])) as Record<LineField, string>;

/** A line's VLAN, as the gateway is told it. */
export const tagOf = ({ vlanTagging, vlanId }: WanConfig) =>
  vlanTagging ? { tag: '1', vlanid: vlanId } : { tag: '-1', vlanid: '' };
