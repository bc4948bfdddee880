import { Urls } from '#/core/constants/Urls';
import { uploadSysLog } from '#/core/telemetry/sysLog';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { parseData } from '#/services/device/parseData';
import { kestroPostUrl } from '#/services/device/transport';
import { RequestError, silenceOf } from '#/services/RequestError';
import { type ServiceResult, switchCodes } from '#/services/switch/SwitchPort';

type Method = `devSta.${'get' | 'set'}` | `devConfig.${'get' | 'set' | 'add' | 'update' | 'del'}`;

// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
type ModuleData = any;

/** What a switch's refusals mean to the user; for all others its own text stands. */
const refusals: Record<number, string> = {
  [switchCodes.vlanExists]: 'switch.vlanExist',
  [switchCodes.nameRefused]: 'utils.devNameFormatTip',
};

export const codeGetErrorMsg = (code: number, text = ''): string =>
  refusals[code] ? I18n.t(refusals[code] as string) : text;

/** A module refuses inside its answer, with a `code` and an `err`: a text, or a record of both. */
export const refusalOf = (data: ModuleData): { code: number; msg: string } | undefined => {
  const { code, msg } = data?.err && typeof data.err === 'object' ? data.err : { code: data?.code, msg: data?.err };
  return Number(data?.code) ? { code: Number(code), msg: codeGetErrorMsg(Number(code), msg) } : undefined;
};

type Options = {
  noParse?: boolean;
  /** Waits 30 s instead of 8 s. */
  long?: boolean;
  /** The texts when the switch says nothing, and when it refuses the session. */
  silent?: () => string;
  refused?: string;
};

const failure = (code: number, msg: string) => ({ code, msg, success: false, data: undefined });

/** What is written is sent once: it may be done though its answer is lost. */
const triesOf = (method: Method) => (method.endsWith('.get') ? {} : { retryTimes: 1 });

/**
 * One command to a managed switch's web API. Never fails: code 401 says that the session has ended, -1001 that the
 * switch can't be reached, 3 that something else went wrong on the way; other codes are the switch's own.
 */
const switchCommand = async <T = ModuleData>(
  host: string,
  sid: string,
  method: Method,
  module: string,
  data: object = {},
  { noParse = false, long = false, silent = tryLater, refused = 'kestroCommon.invalidPassword' }: Options = {},
): Promise<ServiceResult<T>> => {
  try {
    const body = { method, params: { device: 'mobile', module, noParse, data } };
    const timeout = long ? 30000 : 8000;
    const send = () => kestroPostUrl(host, Urls.kestroPath.quickset, sid, body, triesOf(method), timeout);
    const first = await send();
    // Half an answer lacks what was read. Where there is nothing, the next one lacks it, too.
    const isHalf = method.endsWith('.get') && !first.code && first.data === undefined;
    const reply = isHalf ? await send() : first;
    const answer = parseData(reply.data);
    const refusal = refusalOf(answer) ?? (!answer && reply.code ? { code: reply.code, msg: '' } : undefined);
    if (refusal?.code === 2) return failure(switchCodes.wrongPassword, I18n.t(refused));
    if (refusal) return failure(refusal.code, refusal.msg || silent());
    return { code: 0, msg: '', success: true, data: answer };
  } catch (error) {
    const { kind, message } = error as RequestError;
    if (kind === 'session') return failure(switchCodes.wrongPassword, I18n.t(refused));
    const isUnreached = error instanceof RequestError && (kind === 'offline' || kind === 'timeout');
    const code = isUnreached ? switchCodes.unreachable : switchCodes.pageFailed;
    return { ...failure(code, message), ...silenceOf(error) };
  }
};

export const kestroGetPortCommon = <T = ModuleData>(
  host: string,
  sid: string,
  method: Method,
  module: string,
  data: object = {},
  noParse = false,
  long = false,
) => switchCommand<T>(host, sid, method, module, data, { noParse, long });

/** Settings of ports, one row for each; `lpid` is the switch's own number, or several. */
export type PortRow = { lpid?: number | string | (number | string)[]; [field: string]: unknown };

const numbered = (rows: PortRow[]) =>
  rows.map(({ lpid, ...row }) =>
    lpid === undefined ? row : { ...row, lpid: Array.isArray(lpid) ? lpid.map(Number) : Number(lpid) },
  );

const updateRows =
  (list: 'data' | 'list') =>
  (host: string, sid: string, method: Method, module: string, rows: PortRow[] = [], noParse = false, long = false) =>
    switchCommand(host, sid, method, module, { [list]: numbered(rows) }, { noParse, long });

/** For modules that take their rows as `data`. */
export const kestroUpdatePortCommon = updateRows('data');

const updateList = updateRows('list');

/** For those that take them as `list`. */
export const kestroUpdatePortCommonList = async (...args: Parameters<typeof updateList>) => {
  const result = await updateList(...args);
  if (result.code === switchCodes.pageFailed) uploadSysLog();
  return result;
};

export const kestroUpdatePortSpecial = (
  host: string,
  sid: string,
  method: Method,
  module: string,
  data: object,
  noParse = false,
  long = false,
) =>
  switchCommand(host, sid, method, module, data, {
    noParse,
    long,
    silent: () => I18n.t('utils.netIsNotGoodTip'),
    refused: 'utils.wrongPwd',
  });
