import type { Begun } from '#/core/goOn';
import type { SceneView } from './buildScenePush';

// A page may have sent something without learning what became of it. What it sends next is worked out as if that had never been: from
// what the devices had before, with whatever colleagues have changed since.

/** What a page has sent. `sent`, as the devices tell it, went over `former`. `begun`: how far that which goes by addresses has followed. */
export type Tried = SceneView & { former?: object; sent?: object; begun?: Begun };

type Fields = Record<string, unknown>;

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** Rows are known by their numbers, wherever they stand in their list. */
const numberOf = (row: unknown, place: number): unknown => {
  if (!isFields(row)) return typeof row === 'number' ? row : place;
  const { sn, applySn, wireCfg, wlanId, vlanId, vlan, ipStart, ipEnd } = row;
  const own = sn ?? applySn ?? (wireCfg as Fields | undefined)?.wlanId ?? wlanId ?? vlanId ?? vlan;
  return own ?? (ipStart ? `${ipStart}-${ipEnd}` : place);
};

const fieldsOf = (value: Fields): Fields =>
  Array.isArray(value) ? Object.fromEntries(value.map((row, place) => [`no. ${numberOf(row, place)}`, row])) : value;

/** What the devices may settle otherwise than they were told, or don't tell. */
const THEIRS = /Mac$|Dhcp|Dns$|^is|^tmngt$/;

const textOf = (value: unknown) => `${value === false ? '' : (value ?? '')}`;

/** Whether something is there as it was sent. */
const isThere = (sent: unknown, now: unknown, name: string): boolean => {
  // Of several devices the cloud chooses.
  if (name.endsWith('PoolSn')) return (sent !== undefined) === !!now;
  if (!isFields(sent) || !isFields(now)) return textOf(sent) === textOf(now);
  const [own, present] = [fieldsOf(sent), fieldsOf(now)];
  return Object.keys(own).every((key) => THEIRS.test(key) || isThere(own[key], present[key], key));
};

const takenBack = (now: unknown, former: unknown, sent: unknown, name = ''): unknown => {
  if (!isFields(now) || !isFields(former)) {
    const isOwn = isThere(sent, now, name) || (THEIRS.test(name) && !isThere(sent, former, name));
    return isOwn ? former : now;
  }
  if (!isFields(sent)) return now;
  const [present, before, own] = [fieldsOf(now), fieldsOf(former), fieldsOf(sent)];
  const fields = Object.keys({ ...before, ...present })
    .map((key) => [key, takenBack(present[key], before[key], own[key], key)] as const)
    .filter(([, value]) => value !== undefined);
  return Array.isArray(now) ? fields.map(([, value]) => value) : Object.fromEntries(fields);
};

/** What the devices would have now if the page had sent nothing yet. */
export const withoutTries = <T extends object>(now: T, tried: Tried[]): T =>
  tried.reduceRight((left, { former, sent }) => (former ? (takenBack(left, former, sent) as T) : left), now);
