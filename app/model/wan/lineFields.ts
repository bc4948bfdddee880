import type { WanLine } from '#/services/device/wanLan';
import type { WanConfig } from './WanConfig';

/** The fields of each kind of Internet line: their names in forms, and in gateways. New fields are added here. */
const kinds = {
  pppoe: { user: 'username', password: 'password' },
  static: { ip: 'ipaddr', mask: 'netmask', gateway: 'gateway', dns: 'dns' },
} as const;

export type LineField = { [K in keyof typeof kinds]: keyof (typeof kinds)[K] }[keyof typeof kinds];

const pairsOf = (kind: object = {}) => Object.entries(kind) as [LineField, keyof WanLine][];
const ofKind = (proto = '') => pairsOf(kinds[proto as keyof typeof kinds]);
const allPairs = Object.values(kinds).flatMap(pairsOf);

export const lineFields = allPairs.map(([field]) => field);

export const fieldsOf = (proto?: string): LineField[] => ofKind(proto).map(([field]) => field);

/** Turns the fields of a form into those of the gateway. */
export const toGateway = (config: WanConfig): WanLine =>
  Object.fromEntries(ofKind(config.proto).map(([field, name]) => [name, config[field]]));

/** Turns a gateway's line into the fields of a form. */
export const fromGateway = (line: WanLine) =>
  Object.fromEntries(allPairs.map(([field, name]) => [field, line[name] ?? ''])) as Record<LineField, string>;

/** Returns the gateway's fields for a line's VLAN. */
export const tagOf = ({ vlanTagging, vlanId }: WanConfig): Pick<WanLine, 'tag' | 'vlanid'> =>
  vlanTagging ? { tag: '1', vlanid: vlanId } : { tag: '-1', vlanid: '' };
