import { isSecretName } from '#/core/telemetry/secretFields';
import type { NetworkRecord } from './NetworkRecord';

type Path = string[];
type Fields = Record<string, unknown>;

const known = new Map<string, boolean>();
const isSecret = (name: string): boolean => {
  const secret = known.get(name) ?? isSecretName(name);
  known.set(name, secret);
  return secret;
};

/**
 * The value without its secrets, which go into `found`; only what holds one is copied. An object's own secrets come
 * after those of its parts, the order in which `joinSecrets` puts them back: a record read again gives the same texts.
 */
const split = (value: Fields, path: Path, found: [Path, unknown][]): Fields => {
  let copy: Fields | undefined;
  const opened = () => {
    copy ??= (Array.isArray(value) ? [...value] : { ...value }) as Fields;
    return copy;
  };
  const secret: string[] = [];
  for (const name of Object.keys(value)) {
    const part = value[name];
    if (part === null || part === undefined || part === '') continue;
    if (isSecret(name)) {
      secret.push(name);
    } else if (typeof part === 'object') {
      const open = split(part as Fields, [...path, name], found);
      if (open !== part) opened()[name] = open;
    }
  }
  for (const name of secret) {
    found.push([[...path, name], value[name]]);
    delete opened()[name];
  }
  return copy ?? value;
};

/** A record as two JSON texts: what may lie open, and its secrets with their places; empty when it has none. */
export const splitSecrets = (record: object): { open: string; secrets: string; found: [Path, unknown][] } => {
  const found: [Path, unknown][] = [];
  const open = JSON.stringify(split(record as Fields, [], found));
  return { open, secrets: found.length ? JSON.stringify(found) : '', found };
};

const holderAt = (record: object, path: Path): Fields | undefined =>
  path.reduce<Fields | undefined>((part, step) => part?.[step] as Fields, record as Fields);

/**
 * Puts secrets back into their places, but for `outdated` ones. What has been set since holds, and what has outlived its
 * place is dropped: they may come long after the record.
 */
export const joinSecrets = (record: object, secrets: string, outdated: string[] = []): void => {
  for (const [path, secret] of secrets ? (JSON.parse(secrets) as [Path, unknown][]) : []) {
    if (outdated.includes(path.join('.'))) continue;
    const name = path.pop() as string;
    const holder = holderAt(record, path);
    if (holder && !(name in holder)) holder[name] = secret;
  }
};

/** The places of the Wi-Fi passwords, such as "ssidList.0.password". What else is lost, the devices are asked for anew. */
export const wifiPlaces = (found: [Path, unknown][]): string[] =>
  found.filter(([[field]]) => field === 'ssidList' || field === 'ssidPassword').map(([path]) => path.join('.'));

/** Those of the places that still want their password. */
export const emptyPlaces = (record: NetworkRecord, places: string[]): string[] =>
  places.filter((place) => {
    const path = place.split('.');
    const name = path.pop() as string;
    const holder = holderAt(record, path);
    return !!holder && !(name in holder) && holder.encryptionMode !== 'open';
  });

/** The first SSID has the record's own password, too. */
export const isWifiMissing = (record: NetworkRecord, places: string[]): boolean =>
  emptyPlaces(record, places).some((place) => place !== 'ssidPassword' || !record.ssidList?.length);
