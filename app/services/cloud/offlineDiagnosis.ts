import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudResult, cloudCall } from '#/services/cloud/cloudCall';
import { getWebCliEchoList, sendWebCliEcho, type WebCliEcho } from '#/services/cloud/commandRelay';
import { callInTenant } from '#/services/cloud/tenants';
import { parseData } from '#/services/device/parseData';

/** `code` 1: the devices have no result yet. Ask them again. */
export type DiagStatus = { code: number; msg: string; success: boolean };

/** A device that a main device found nearby. */
export type FoundDevice = {
  sn: string;
  /** The model. */
  deviceCode?: string;
  networkId?: string;
  fault?: unknown[];
  /** "yes" or "no". */
  isPPPOE?: string;
  /** "component", or another mode if it works alone. */
  runMode?: string;
  /** Whether it reaches the cloud: "online" or "offline". */
  linkStatus?: string;
};

type Started = { errorMsg?: DiagStatus; webcliTimeout?: number };
type Collected = {
  errorMsg?: DiagStatus;
  /** `missing`: how many main devices have not answered. */
  dataList?: { diag_info: FoundDevice[]; diagTime?: unknown; missing: number };
};

const START_COMMAND = `dev_sta set -m wifi_diag '{"opt":"start", "outTime":"20"}'`;
const COLLECT_COMMAND = 'dev_sta get -m wifi_diag';
const START_TIMEOUT_MS = 15000;
const COLLECT_TIMEOUT_MS = 35000;
const START_INTERVAL_MS = 2000;
const COLLECT_INTERVAL_MS = 3000;

/** With `network`, each request enters its tenant. A closing screen sets `stopFlag`. */
type Run = { network?: CloudNetwork; stopFlag?: StopFlag };

const succeeded = (): DiagStatus => ({ code: 0, msg: '', success: true });
const failed = (msg: string, code = 0): DiagStatus => ({ code, msg, success: false });
const tooLate = () => failed(I18n.t('utils.findDevTimeout'));

/** Thrown to end a diagnosis with this status. */
class Ended extends Error {
  constructor(readonly status?: DiagStatus) {
    super();
  }
}

const ask = async <R>({ network, stopFlag }: Run, call: () => Promise<CloudResult<R>>): Promise<CloudResult<R>> => {
  if (stopFlag?.stop) throw new Ended();
  const reply = await (network ? callInTenant(network, call) : call());
  if (!reply.success) throw new Ended(failed(reply.msg));
  return reply;
};

const send = async (run: Run, snList: string[], command: string): Promise<string | undefined> =>
  (await ask(run, () => sendWebCliEcho(snList, [command]))).jobId;

const echoes = async (run: Run, jobId: string): Promise<WebCliEcho[]> =>
  (await ask(run, () => getWebCliEchoList(jobId))).webCliEchoList ?? [];

const pause = async (ms: number, since: number, limit: number) => {
  await commonDelay(ms);
  if (Date.now() - since > limit) throw new Ended(tooLate());
};

type Report = { code?: number; diagTime?: unknown; diag_info?: FoundDevice[] };

/** Returns the device's answer to the first command, or undefined if it can't be read. */
const reportOf = (echo: WebCliEcho): Report | undefined => {
  try {
    const report = parseData(echo.cliResponseList?.[0]?.response);
    return typeof report === 'object' && report ? report : undefined;
  } catch {
    return undefined;
  }
};

const ended = (error: unknown): { errorMsg?: DiagStatus } => {
  if (error instanceof Ended) return { errorMsg: error.status };
  throw error;
};

/** Starts the search for offline devices on the network's main devices. */
export const startOffDevTestFromNimbo = async (snList: string[], run: Run = {}): Promise<Started> => {
  const start = Date.now();
  const done = () => ({ errorMsg: succeeded(), webcliTimeout: Date.now() });
  try {
    const jobId = (await send(run, snList, START_COMMAND)) ?? '';
    while (true) {
      const [first] = await echoes(run, jobId);
      if (!first) return { errorMsg: failed(I18n.t('utils.networkNoConn'), -1) };
      const answer = first.status === 'EXECUTING' ? undefined : reportOf(first);
      // 1: a search is running already.
      if (answer?.code === 1 || (first.status === 'FINISH' && answer?.code === 0)) return done();
      if (first.status !== 'EXECUTING' && first.status !== 'FINISH') return { errorMsg: failed('FAILD') };
      await pause(START_INTERVAL_MS, start, START_TIMEOUT_MS);
    }
  } catch (error) {
    return ended(error);
  }
};

/**
 * Reads what the main devices found. Waits until all have answered or the time limit, counted from `startTime`, is over. With
 * `code` 1, some have no result yet.
 */
export const startOffDevTestReceiveFromNimbo = async (
  snList: string[],
  startTime: number,
  run: Run = {},
): Promise<Collected> => {
  try {
    let jobId = await send(run, snList, COLLECT_COMMAND);
    while (!jobId) {
      await pause(COLLECT_INTERVAL_MS, startTime, COLLECT_TIMEOUT_MS);
      jobId = await send(run, snList, COLLECT_COMMAND);
    }
    let list = await echoes(run, jobId);
    const isAtWork = () => list.some(({ status }) => status === 'EXECUTING');
    while (isAtWork() && Date.now() - startTime <= COLLECT_TIMEOUT_MS) {
      await commonDelay(COLLECT_INTERVAL_MS);
      list = await echoes(run, jobId);
    }
    const finished = list.filter(({ status }) => status === 'FINISH');
    const answeredCommands = finished.filter(({ cliResponseList }) =>
      /^[^\r\n]/.test(cliResponseList?.[0]?.response ?? ''),
    );
    const notYet = failed(I18n.t('utils.notGetResult'), 1);
    if (!answeredCommands.length)
      return { errorMsg: finished.length ? notYet : isAtWork() ? tooLate() : failed('FAILD') };
    const reports = answeredCommands.flatMap((echo) => reportOf(echo) ?? []);
    if (reports.length < answeredCommands.length) {
      console.log('unreadable answers to the search for offline devices', list);
      return { errorMsg: succeeded() };
    }
    const found = new Map(reports.flatMap(({ diag_info }) => diag_info ?? []).map((device) => [device.sn, device]));
    return {
      errorMsg: answeredCommands.length < finished.length ? notYet : succeeded(),
      dataList: {
        diag_info: [...found.values()],
        diagTime: reports.at(-1)?.diagTime,
        missing: list.length - answeredCommands.length,
      },
    };
  } catch (error) {
    return ended(error);
  }
};

type SearchStatistics = {
  groupId?: number;
  step: string;
  /** How many devices the network has, and how many of them are offline. */
  devnum: number;
  offlineDevnum: number;
  /** The model about which the user asks. */
  devclass?: string;
  faults?: { fault: string; count: number }[];
};

/** For the platform's statistics: a search. */
export const trackEventDevtest = cloudCall((list: SearchStatistics[]) => ({
  via: 'nimbo4',
  method: 'POST',
  route: '/ovraapp/operation/devtest',
  data: { list },
}));

/** For the platform's statistics: how many devices a search found. */
export const trackEventDevFind = cloudCall((list: { groupId?: number; devnum: number }[]) => ({
  via: 'nimbo4',
  method: 'POST',
  route: '/ovraapp/operation/devfind',
  data: { list },
}));
