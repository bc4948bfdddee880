/** Replaces secrets in everything that is logged, tracked or reported. */
export const MASK = '***';

/** Words that make a field secret wherever they stand in its name, as in `networkMgrPwd` or `access_token`. */
const SECRET_WORDS = [
  'passw(?:or)?d',
  'pass_?phrase',
  'pwd',
  'pswd',
  'ps[dw](?!\\w)',
  'secret',
  'token',
  'credential',
  'cookie',
  'captcha',
  'access_?key',
  'private_?key',
].join('|');

/** Fields that are secret under just this name, alone or behind an underscore (`adsl_pass`). */
const SECRET_NAMES = [
  'sid',
  'kestroSid',
  'session_?id',
  'auth',
  'authorization',
  'stok',
  'pass',
  'pswPlaintext',
  'psk',
  'wpaPsk',
  'deviceKey',
  'notMe',
  'verifyCode',
  'smsCode',
  // Anyone who has it can open the shared project.
  'shareCode',
  // Anyone who has it can use the network's printers.
  'shareUrl',
].join('|');

const secretName = new RegExp(`${SECRET_WORDS}|(?<![a-z0-9])(?:${SECRET_NAMES})$`, 'i');

const earlierAnswers = new Map<string, boolean>();

export const isSecretName = (name: string): boolean => {
  let isSecret = earlierAnswers.get(name);
  if (isSecret === undefined) {
    isSecret = secretName.test(name);
    if (earlierAnswers.size < 5000) earlierAnswers.set(name, isSecret);
  }
  return isSecret;
};

/**
 * The cloud's login key is called `key`, like many other fields. It is recognised by the `userFlag` in the same record.
 */
export const isSecretField = (name: string, record: object): boolean =>
  isSecretName(name) || (name === 'key' && 'userFlag' in record);

/**
 * Matches in texts a secret name, the quote that may close it, and ":" or "=", all of it perhaps percent-encoded or
 * escaped.
 */
const nameBeforeValue = (names: string) =>
  new RegExp(
    `(?:(?:${SECRET_WORDS})\\w*|(?:(?<![a-z0-9])|(?<=%[0-9a-f]{2}))(?:${names})(?!\\w))` +
      '(\\\\*["\']|%(?:25)*22)?\\s*([:=]|%((?:25)*)3[ad])(?:\\s|%(?:25)*20)*',
    'gi',
  );
const USER_FLAG_NAMES = 'userFlag|accountCode';
const secretNames = nameBeforeValue(`${SECRET_NAMES}|${USER_FLAG_NAMES}`);
const secretNamesOfLogin = nameBeforeValue(`${SECRET_NAMES}|${USER_FLAG_NAMES}|key`);

const isUserFlag = new RegExp(`^(?:${USER_FLAG_NAMES})`, 'i');

const matchAt = (pattern: RegExp, text: string, index: number) => {
  pattern.lastIndex = index;
  return pattern.exec(text);
};

/**
 * Matches a value in quotes, without the closing one. The quotes may be escaped, as in JSON within JSON, or
 * percent-encoded; those inside the value have one more backslash.
 */
const quotedValue = /(\\*["']|%(?:25)*22)[\s\S]*?(?:(?<!\\|%(?:25)*5C)(?=\1)|$)/iy;
/**
 * Matches what follows a quote that ends the JSON text around the pair, as in `{"route":"/x?access_token=","page":1}`.
 */
const afterText = /^(?:,\\*"|[}\]]+(?:[,\\"\s]|$)|$)/;
const nothingSecret = /(?:null|true|false|undefined)\b|\{|%(?:25)*7B/iy;
const list = /\[[^\]]*\]?/y;
const literal = /[^\s,}\]]*/y;
const restOfLine = /[^\r\n]*/y;
const word = /(?:[^\s&"<\\]|\\(?!\\*["']))*/y;

type Span = [start: number, end: number];

/** Returns where a value in quotes stands, or undefined if no quote opens at the index. */
const quotedSpan = (text: string, index: number, isNameQuoted: boolean): Span | undefined => {
  const match = matchAt(quotedValue, text, index);
  if (!match) return undefined;
  const [value, quote = ''] = match;
  const start = index + quote.length;
  const isEndOfText = !isNameQuoted && afterText.test(text.slice(start, start + 20));
  return isEndOfText ? [index, index] : [start, index + value.length];
};

/** Returns where a value without quotes ends. */
const bareEnd = (text: string, index: number, [name, nameQuote, , encoding]: RegExpExecArray): number => {
  const endOf = (pattern: RegExp) => index + (matchAt(pattern, text, index)?.[0].length ?? 0);
  if (text[index] === '[') return endOf(list);
  if (encoding !== undefined) {
    // It ends at a separator that is encoded as often as the sign before the value.
    const separator = new RegExp(`%${encoding}(?:26|23${nameQuote ? '|2C|5D|7D' : ''})`, 'i');
    const length = text.slice(index, endOf(word)).search(separator);
    return length < 0 ? endOf(word) : index + length;
  }
  if (nameQuote) return endOf(literal);
  const isHeader = /^(?:\w*cookie|authorization)\s*:/i.test(name);
  return endOf(isHeader ? restOfLine : word);
};

/** Returns the start and end of the secret value at the index, after the name that was matched. */
const valueSpan = (text: string, index: number, nameMatch: RegExpExecArray): Span => {
  const span = quotedSpan(text, index, !!nameMatch[1]);
  if (span) return span;
  const isHarmless = !!matchAt(nothingSecret, text, index);
  return [index, isHarmless ? index : bareEnd(text, index, nameMatch)];
};

/**
 * Replaces secrets in a text by a mask: the value after each name of a secret, such as "password=", and passwords in
 * addresses, headers and commands.
 */
const textWithoutSecrets = (text: string): string => {
  // Most texts are a single word, and so have no name beside a secret.
  if (!/[:=%/ ]/.test(text)) return text;
  const pattern = text.includes('userFlag') ? secretNamesOfLogin : secretNames;
  let result = '';
  let copiedTo = 0;
  pattern.lastIndex = 0;
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    // The user flag is a secret only in an address ("userFlag=…"), not in JSON ("userFlag":…, or encoded with "%3A").
    const [name, , sign = ''] = match;
    if (isUserFlag.test(name) && /:|3a/i.test(sign)) continue;
    const [start, end] = valueSpan(text, pattern.lastIndex, match);
    if (end > start) {
      result += text.slice(copiedTo, start) + MASK;
      copiedTo = end;
      pattern.lastIndex = end;
    }
  }
  return (result + text.slice(copiedTo))
    .replace(/((?:\/|%(?:25)*2F)key(?:\/|%(?:25)*2F)|[?&]key=)[^\s/?#&"'\\%]+/gi, `$1${MASK}`)
    .replace(/(:\/\/[^\s/:@"']*:)[^\s/@"']+@/g, `$1${MASK}@`)
    .replace(/\b(Basic|Bearer) +[\w+/.~=-]{6,}/g, `$1 ${MASK}`)
    .replace(/(\b(?:password|secret) +\d +|--?\w*(?:password|secret|token) +)(["']?)[^\s"']+/gi, `$1$2${MASK}`);
};

const isPlain = (value: object) => {
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
};

/**
 * Replaces every secret in a value that is to be logged, tracked or reported by a mask: at any depth, in records, lists
 * and texts (addresses, `name=value`, JSON). Doesn't change the value itself, and returns it if it has no secrets. The
 * result can always be written as JSON.
 */
export const withoutSecrets = <T>(value: T): T => {
  const ancestors = new Set<object>();
  const finishedObjects = new Map<object, unknown>();

  const clean = (part: unknown, isSecret = false): unknown => {
    if (typeof part === 'string') return isSecret && part ? MASK : textWithoutSecrets(part);
    if (typeof part === 'number') return isSecret ? MASK : part;
    if (typeof part === 'bigint') return isSecret ? MASK : String(part);
    if (typeof part !== 'object' || part === null || part instanceof Date) return part;
    if (ancestors.has(part)) return '[circular]';
    if (!isSecret && finishedObjects.has(part)) return finishedObjects.get(part);
    ancestors.add(part);
    const result = cleanObject(part, isSecret);
    ancestors.delete(part);
    if (!isSecret) finishedObjects.set(part, result);
    return result;
  };

  const cleanObject = (part: object, isSecret: boolean): unknown => {
    if (Array.isArray(part)) {
      const items = part.map((item) => clean(item, isSecret));
      return items.some((item, index) => !Object.is(item, part[index])) ? items : part;
    }
    if ('toJSON' in part && typeof part.toJSON === 'function') return clean(part.toJSON(), isSecret);
    if (part instanceof Error || isPlain(part)) return cleanRecord(part as Record<string, unknown>);
    return `[${part.constructor?.name || 'object'}]`;
  };

  const cleanRecord = (record: Record<string, unknown>): unknown => {
    // The message of an error isn't among its keys.
    const copy: Record<string, unknown> =
      record instanceof Error ? { name: record.name, message: clean(record.message) } : {};
    let isChanged = record instanceof Error && copy.message !== record.message;
    for (const name of Object.keys(record)) {
      copy[name] = clean(record[name], isSecretField(name, record));
      isChanged ||= !Object.is(copy[name], record[name]);
    }
    return isChanged ? copy : record;
  };

  return clean(value) as T;
};

const announcement = new RegExp(
  `(?:^|\\s)[^\\s/]*?(?:(?:${SECRET_WORDS})\\w*|(?<![a-z0-9])(?:${SECRET_NAMES}))\\s*[:=]?\\s*$`,
  'i',
);

/** Masks the secrets in the arguments of a log call. An argument may name the next one: `log('password:', typed)`. */
export const withoutSecretsInCall = (args: unknown[]): unknown[] =>
  args.map((arg, index) => {
    const argBefore = args[index - 1];
    const mayBeSecret = !!arg && (typeof arg === 'string' || typeof arg === 'number');
    const isAnnounced = typeof argBefore === 'string' && announcement.test(argBefore.slice(-60));
    return mayBeSecret && isAnnounced ? MASK : withoutSecrets(arg);
  });
