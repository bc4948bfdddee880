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
 * Returns the value without its secrets, and adds them to `found`. Copies only objects that hold a secret. An object's
 * own secrets come after those of its parts, as `joinSecrets` puts them back: a record that was read again gives the
 * same text.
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

/** Returns a record as two JSON texts: `open` without secrets, and `secrets` with their places, or '' if there are none. */
export const splitSecrets = (record: object): { open: string; secrets: string; found: [Path, unknown][] } => {
  const found: [Path, unknown][] = [];
  const open = JSON.stringify(split(record as Fields, [], found));
  return { open, secrets: found.length ? JSON.stringify(found) : '', found };
};

const holderAt = (record: object, path: Path): Fields | undefined =>
  path.reduce<Fields | undefined>((part, step) => part?.[step] as Fields, record as Fields);

/**
 * Puts secrets back into their places, except for `outdated` ones. Fields that have been set since stay, and secrets
 * whose place is gone are dropped: they may be opened long after the record was read.
 */
export const joinSecrets = (record: object, secrets: string, outdated: string[] = []): void => {
  for (const [path, secret] of secrets ? (JSON.parse(secrets) as [Path, unknown][]) : []) {
    if (outdated.includes(path.join('.'))) continue;
    const name = path.pop() as string;
    const holder = holderAt(record, path);
    if (holder && !(name in holder)) holder[name] = secret;
  }
};

/**
 * Returns the places of the Wi-Fi passwords, such as "ssidList.0.password". Other lost secrets are fetched again from
 * the devices.
 */
export const wifiPlaces = (found: [Path, unknown][]): string[] =>
  found.filter(([[field]]) => field === 'ssidList' || field === 'ssidPassword').map(([path]) => path.join('.'));

/** Returns the places whose password is missing. */
export const emptyPlaces = (record: NetworkRecord, places: string[]): string[] =>
  places.filter((place) => {
    const path = place.split('.');
    const name = path.pop() as string;
    const holder = holderAt(record, path);
    return !!holder && !(name in holder) && holder.encryptionMode !== 'open';
  });

/** `ssidPassword` repeats the password of the first SSID, so it matters only without an `ssidList`. */
export const isWifiMissing = (record: NetworkRecord, places: string[]): boolean =>
  emptyPlaces(record, places).some((place) => place !== 'ssidPassword' || !record.ssidList?.length);
