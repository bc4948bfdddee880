import { isSecretName } from '#/core/telemetry/secretFields';
import type { NetworkRecord } from './NetworkRecord';

type Fields = Record<string, unknown>;

/** A secret and the path to its field, such as ["ssidList", "0", "password"]. */
type Secret = [path: string[], value: unknown];

/**
 * Returns an object without its secrets, and adds them to `secrets`: a copy, or the object itself if it has none. Those
 * of inner objects come first, because `joinSecrets` puts an object's own secrets behind its other fields. So the list
 * has the same order each time, and unchanged secrets aren't encrypted again.
 */
const takeSecrets = (object: Fields, path: string[], secrets: Secret[]): Fields => {
  const secretNames: string[] = [];
  const changedParts: Fields = {};
  for (const name of Object.keys(object)) {
    const part = object[name];
    if (part === null || part === undefined || part === '') continue;
    if (isSecretName(name)) {
      secretNames.push(name);
    } else if (typeof part === 'object') {
      const openPart = takeSecrets(part as Fields, [...path, name], secrets);
      if (openPart !== part) changedParts[name] = openPart;
    }
  }
  if (!secretNames.length && !Object.keys(changedParts).length) return object;
  const copy: Fields = Object.assign(Array.isArray(object) ? [] : {}, object, changedParts);
  for (const name of secretNames) {
    secrets.push([[...path, name], object[name]]);
    delete copy[name];
  }
  return copy;
};

/** Returns a record as two JSON texts: one without its secrets, and one with them, or '' if it has none. */
export const splitSecrets = (record: object): { openText: string; secretsText: string; secrets: Secret[] } => {
  const secrets: Secret[] = [];
  const openText = JSON.stringify(takeSecrets(record as Fields, [], secrets));
  return { openText, secretsText: secrets.length ? JSON.stringify(secrets) : '', secrets };
};

/** Returns the object that has the last field of a path, or undefined if it is gone. */
const holderOf = (record: object, path: string[]): Fields | undefined => {
  const holder = path.slice(0, -1).reduce<unknown>((part, name) => (part as Fields | undefined)?.[name], record);
  return typeof holder === 'object' && holder ? (holder as Fields) : undefined;
};

/**
 * Puts secrets back into their record. Fields that have been set since stay, and secrets whose place is gone are
 * dropped: they may be decrypted long after the record was read.
 */
export const joinSecrets = (record: object, secretsText: string): void => {
  const secrets: Secret[] = secretsText ? JSON.parse(secretsText) : [];
  for (const [path, secret] of secrets) {
    const name = path.at(-1) as string;
    const holder = holderOf(record, path);
    if (holder && !(name in holder)) holder[name] = secret;
  }
};

/**
 * Returns the paths of the Wi-Fi passwords, such as "ssidList.0.password". Other lost secrets are fetched again from
 * devices.
 */
export const wifiPathsOf = (secrets: Secret[]): string[] =>
  secrets.filter(([[field]]) => field === 'ssidList' || field === 'ssidPassword').map(([path]) => path.join('.'));

/** Returns those of the paths at which the record has no password, but needs one. */
export const missingPaths = (record: NetworkRecord, wifiPaths: string[]): string[] =>
  wifiPaths.filter((wifiPath) => {
    const path = wifiPath.split('.');
    const holder = holderOf(record, path);
    return !!holder && !((path.at(-1) as string) in holder) && holder.encryptionMode !== 'open';
  });

/** `ssidPassword` repeats the password of the first SSID, so it matters only without an `ssidList`. */
export const isWifiMissing = (record: NetworkRecord, wifiPaths: string[]): boolean =>
  missingPaths(record, wifiPaths).some((path) => path !== 'ssidPassword' || !record.ssidList?.length);
