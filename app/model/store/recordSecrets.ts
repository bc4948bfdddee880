import { isSecretName } from '#/core/telemetry/secretFields';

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
export const splitSecrets = (record: object): { open: string; secrets: string } => {
  const found: [Path, unknown][] = [];
  const open = JSON.stringify(split(record as Fields, [], found));
  return { open, secrets: found.length ? JSON.stringify(found) : '' };
};

/** Secrets that could not be read for a while may have outlived what held them: these are dropped. */
export const joinSecrets = <T extends object>(open: string, secrets: string): T => {
  const record = JSON.parse(open);
  for (const [path, secret] of secrets ? (JSON.parse(secrets) as [Path, unknown][]) : []) {
    const holder = path.slice(0, -1).reduce((part, name) => part?.[name], record);
    if (holder) holder[path[path.length - 1] as string] = secret;
  }
  return record;
};
