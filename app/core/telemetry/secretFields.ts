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

const answers = new Map<string, boolean>();

export const isSecretName = (name: string): boolean => {
  let secret = answers.get(name);
  if (secret === undefined) {
    secret = secretName.test(name);
    if (answers.size < 5000) answers.set(name, secret);
  }
  return secret;
};

/** The cloud's login key is called `key`, like many other fields. It is recognised by the `userFlag` in the same record. */
export const isSecretField = (name: string, record: object): boolean =>
  isSecretName(name) || (name === 'key' && 'userFlag' in record);

// Matches in texts a secret name, the quote that may close it, and ":" or "=", all of it perhaps percent-encoded or escaped.
const pairs = (names: string) =>
  new RegExp(
    `(?:(?:${SECRET_WORDS})\\w*|(?:(?<![a-z0-9])|(?<=%[0-9a-f]{2}))(?:${names})(?!\\w))` +
      '(\\\\*["\']|%(?:25)*22)?\\s*([:=]|%((?:25)*)3[ad])(?:\\s|%(?:25)*20)*',
    'gi',
  );
const USER_FLAG_NAMES = 'userFlag|accountCode';
const secretPairs = pairs(`${SECRET_NAMES}|${USER_FLAG_NAMES}`);
const secretPairsOfLogin = pairs(`${SECRET_NAMES}|${USER_FLAG_NAMES}|key`);

const isUserFlag = new RegExp(`^(?:${USER_FLAG_NAMES})`, 'i');

const escapesBefore = (text: string, index: number) => {
  let count = 0;
  while (text[index - 1 - count] === '\\') count++;
  return count;
};

/** Returns the end of a value whose opening quote has `escapes` backslashes: JSON in JSON escapes its quotes again. */
const quotedEnd = (text: string, start: number, quote: string, escapes: number) => {
  for (let i = text.indexOf(quote, start); i >= 0; i = text.indexOf(quote, i + 1)) {
    if (Math.min(escapesBefore(text, i), i - start) % (2 * (escapes + 1)) === escapes) return i - escapes;
  }
  return text.length;
};

const matchAt = (pattern: RegExp, text: string, index: number) => {
  pattern.lastIndex = index;
  return pattern.exec(text);
};

const openingQuote = /(\\*)(["'])/y;
const encodedQuote = /%(?:25)*22/y;
/** Matches what follows a quote that ends the JSON text around the pair, as in `{"route":"/x?access_token=","page":1}`. */
const afterText = /^(?:,\\*"|[}\]]+(?:[,\\"\s]|$)|$)/;
const nothingSecret = /(?:null|true|false|undefined)\b|\{|%(?:25)*7B/iy;
const list = /\[[^\]]*\]?/y;
const literal = /[^\s,}\]]*/y;
const restOfLine = /[^\r\n]*/y;
const word = /(?:[^\s&"<\\]|\\(?!\\*["']))*/y;

/** Returns the start and end of the secret value at the index. */
const valueSpan = (text: string, index: number, [pair, nameQuote, , depth]: RegExpExecArray): [number, number] => {
  const quote = matchAt(openingQuote, text, index);
  if (quote) {
    const start = index + quote[0].length;
    if (!nameQuote && afterText.test(text.slice(start, start + 20))) return [index, index];
    return [start, quotedEnd(text, start, quote[2] as string, (quote[1] as string).length)];
  }
  const encoded = matchAt(encodedQuote, text, index)?.[0];
  if (encoded) {
    const start = index + encoded.length;
    let end = text.indexOf(encoded, start);
    while (end > 0 && /%(?:25)*5C$/i.test(text.slice(Math.max(start, end - 12), end)))
      end = text.indexOf(encoded, end + 1);
    return [start, end < 0 ? text.length : end];
  }
  if (matchAt(nothingSecret, text, index)) return [index, index];
  const end = (pattern: RegExp) => index + (matchAt(pattern, text, index)?.[0].length ?? 0);
  if (text[index] === '[') return [index, end(list)];
  if (depth !== undefined) {
    // An encoded pair ends at a separator that is encoded as often as its own.
    const length = text
      .slice(index, end(word))
      .search(new RegExp(`%${depth}(?:26|23${nameQuote ? '|2C|5D|7D' : ''})`, 'i'));
    return [index, length < 0 ? end(word) : index + length];
  }
  if (nameQuote) return [index, end(literal)];
  return [index, end(/^(?:\w*cookie|authorization)\s*:/i.test(pair) ? restOfLine : word)];
};

const textWithoutSecrets = (text: string): string => {
  // Most texts are a single word, and so have no name beside a secret.
  if (!/[:=%/ ]/.test(text)) return text;
  const pattern = text.includes('userFlag') ? secretPairsOfLogin : secretPairs;
  let result = '';
  let done = 0;
  pattern.lastIndex = 0;
  for (let pair = pattern.exec(text); pair; pair = pattern.exec(text)) {
    // The user flag is a secret only as part of an address.
    if (isUserFlag.test(pair[0]) && /:|3a/i.test(pair[2] as string)) continue;
    const [start, end] = valueSpan(text, pattern.lastIndex, pair);
    if (end > start) {
      result += text.slice(done, start) + MASK;
      done = end;
      pattern.lastIndex = end;
    }
  }
  return (result + text.slice(done))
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
 * Masks every secret in a value that is to be logged, tracked or reported: at any depth, in records, lists and
 * texts (addresses, `name=value`, JSON). Doesn't change the value itself, and returns it if it has no secrets. The
 * result can always be written as JSON.
 */
export const withoutSecrets = <T>(value: T): T => {
  const above = new Set<object>();
  const known = new Map<object, unknown>();

  const clean = (part: unknown, secret = false): unknown => {
    if (typeof part === 'string') return secret && part ? MASK : textWithoutSecrets(part);
    if (typeof part === 'number') return secret ? MASK : part;
    if (typeof part === 'bigint') return secret ? MASK : String(part);
    if (typeof part !== 'object' || part === null || part instanceof Date) return part;
    if (above.has(part)) return '[circular]';
    if (!secret && known.has(part)) return known.get(part);
    above.add(part);
    const result = cleanObject(part, secret);
    above.delete(part);
    if (!secret) known.set(part, result);
    return result;
  };

  const cleanObject = (part: object, secret: boolean): unknown => {
    if (Array.isArray(part)) {
      const items = part.map((item) => clean(item, secret));
      return items.some((item, i) => !Object.is(item, part[i])) ? items : part;
    }
    if ('toJSON' in part && typeof part.toJSON === 'function') return clean(part.toJSON(), secret);
    const isError = part instanceof Error;
    if (!isError && !isPlain(part)) return `[${part.constructor?.name || 'object'}]`;
    const source = part as Record<string, unknown>;
    const copy: Record<string, unknown> = isError ? { name: part.name, message: clean(part.message) } : {};
    let changed = isError && copy.message !== part.message;
    for (const name of Object.keys(source)) {
      copy[name] = clean(source[name], isSecretField(name, source));
      changed ||= !Object.is(copy[name], source[name]);
    }
    return changed ? copy : part;
  };

  return clean(value) as T;
};

const announcement = new RegExp(
  `(?:^|\\s)[^\\s/]*?(?:(?:${SECRET_WORDS})\\w*|(?<![a-z0-9])(?:${SECRET_NAMES}))\\s*[:=]?\\s*$`,
  'i',
);

/** Masks the secrets in the arguments of a log call. An argument may name the next one: `log('password:', typed)`. */
export const withoutSecretsInCall = (args: unknown[]): unknown[] =>
  args.map((arg, i) => {
    const before = args[i - 1];
    const named = typeof before === 'string' && (typeof arg === 'string' || typeof arg === 'number');
    return arg && named && announcement.test(before.slice(-60)) ? MASK : withoutSecrets(arg);
  });
