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

type SearchStart = { errorMsg?: DiagStatus; webcliTimeout?: number };
type SearchResult = {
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
class DiagnosisEnd extends Error {
  constructor(readonly status?: DiagStatus) {
    super();
  }
}

/** Makes a request, unless the screen has closed. Throws `DiagnosisEnd` if the cloud refuses it. */
const callCloud = async <R>(
  { network, stopFlag }: Run,
  request: () => Promise<CloudResult<R>>,
): Promise<CloudResult<R>> => {
  if (stopFlag?.stop) throw new DiagnosisEnd();
  const reply = await (network ? callInTenant(network, request) : request());
  if (!reply.success) throw new DiagnosisEnd(failed(reply.msg));
  return reply;
};

/** Sends a command to the devices. Returns the id of the job that collects their answers. */
const sendCommand = async (run: Run, snList: string[], command: string): Promise<string | undefined> =>
  (await callCloud(run, () => sendWebCliEcho(snList, [command]))).jobId;

const readEchoes = async (run: Run, jobId: string): Promise<WebCliEcho[]> =>
  (await callCloud(run, () => getWebCliEchoList(jobId))).webCliEchoList ?? [];

/** Waits for a moment. Throws `DiagnosisEnd` if the time limit is over. */
const pause = async (ms: number, startedAt: number, limitMs: number) => {
  await commonDelay(ms);
  if (Date.now() - startedAt > limitMs) throw new DiagnosisEnd(tooLate());
};

type Report = { code?: number; diagTime?: unknown; diag_info?: FoundDevice[] };

/** The `code` of a device that has been searching already. */
const SEARCH_RUNNING = 1;

/** Returns the device's answer to the first command, or undefined if it can't be read. */
const reportOf = (echo: WebCliEcho): Report | undefined => {
  try {
    const report = parseData(echo.cliResponseList?.[0]?.response);
    return typeof report === 'object' && report ? report : undefined;
  } catch {
    return undefined;
  }
};

/** Returns the status with which the diagnosis has ended. Throws any other error again. */
const endStatusOf = (error: unknown): { errorMsg?: DiagStatus } => {
  if (error instanceof DiagnosisEnd) return { errorMsg: error.status };
  throw error;
};

/**
 * Makes the network's main devices search for devices that are offline, through the cloud, and waits until the search
 * runs. Returns in `errorMsg` whether that worked, and in `webcliTimeout` since when the search runs.
 */
export const startOffDevTestFromNimbo = async (snList: string[], run: Run = {}): Promise<SearchStart> => {
  const startedAt = Date.now();
  try {
    const jobId = (await sendCommand(run, snList, START_COMMAND)) ?? '';
    while (true) {
      const [firstEcho] = await readEchoes(run, jobId);
      if (!firstEcho) return { errorMsg: failed(I18n.t('utils.networkNoConn'), -1) };
      const { status } = firstEcho;
      const code = status === 'EXECUTING' ? undefined : reportOf(firstEcho)?.code;
      const isSearching = code === SEARCH_RUNNING || (status === 'FINISH' && code === 0);
      if (isSearching) return { errorMsg: succeeded(), webcliTimeout: Date.now() };
      if (status !== 'EXECUTING' && status !== 'FINISH') return { errorMsg: failed('FAILD') };
      // Even if the command has ended, the device's answer may come later.
      await pause(START_INTERVAL_MS, startedAt, START_TIMEOUT_MS);
    }
  } catch (error) {
    return endStatusOf(error);
  }
};

const isExecuting = ({ status }: WebCliEcho) => status === 'EXECUTING';

/** Whether a main device has sent a result. A response that is empty, or begins with an empty line, has none. */
const hasResult = ({ cliResponseList }: WebCliEcho) => /^[^\r\n]/.test(cliResponseList?.[0]?.response ?? '');

/**
 * Joins what several main devices have found in their search for devices that are offline. `errorMsg` has `code` 1 if
 * some of them have no result yet. If a result is unreadable, the search counts as a success without `dataList`.
 */
const resultOf = (echoes: WebCliEcho[]): SearchResult => {
  const finishedEchoes = echoes.filter(({ status }) => status === 'FINISH');
  const answeredEchoes = finishedEchoes.filter(hasResult);
  const noResultYet = failed(I18n.t('utils.notGetResult'), 1);
  if (!answeredEchoes.length) {
    if (finishedEchoes.length) return { errorMsg: noResultYet };
    return { errorMsg: echoes.some(isExecuting) ? tooLate() : failed('FAILD') };
  }
  const reports = answeredEchoes.flatMap((echo) => reportOf(echo) ?? []);
  if (reports.length < answeredEchoes.length) {
    console.log('unreadable answers to the search for offline devices', echoes);
    return { errorMsg: succeeded() };
  }
  // Several main devices may have found the same device.
  const foundDevices = new Map(
    reports.flatMap(({ diag_info }) => diag_info ?? []).map((device) => [device.sn, device]),
  );
  return {
    errorMsg: answeredEchoes.length < finishedEchoes.length ? noResultYet : succeeded(),
    dataList: {
      diag_info: [...foundDevices.values()],
      diagTime: reports.at(-1)?.diagTime,
      missing: echoes.length - answeredEchoes.length,
    },
  };
};

/**
 * Reads through the cloud what main devices have found in their search for devices that are offline. Waits until all
 * have answered or the time limit, counted from `startTime`, is over. `errorMsg` tells whether that worked: its `code`
 * is 1 if some devices have no result yet. It is undefined if the screen has closed.
 */
export const startOffDevTestReceiveFromNimbo = async (
  snList: string[],
  startTime: number,
  run: Run = {},
): Promise<SearchResult> => {
  try {
    let jobId = await sendCommand(run, snList, COLLECT_COMMAND);
    while (!jobId) {
      await pause(COLLECT_INTERVAL_MS, startTime, COLLECT_TIMEOUT_MS);
      jobId = await sendCommand(run, snList, COLLECT_COMMAND);
    }
    let echoes = await readEchoes(run, jobId);
    while (echoes.some(isExecuting) && Date.now() - startTime <= COLLECT_TIMEOUT_MS) {
      await commonDelay(COLLECT_INTERVAL_MS);
      echoes = await readEchoes(run, jobId);
    }
    return resultOf(echoes);
  } catch (error) {
    return endStatusOf(error);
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
