import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, failed, route, send } from '#/services/cloud/cloudCall';
import { restoreLists } from '#/services/device/parseData';

/** What one device of a job answered. */
export type WebCliEcho = {
  status: 'EXECUTING' | 'FINISH' | 'FAILD';
  /** One entry for each command line, with the device's output as text. */
  cliResponseList?: { command: string; response: string }[];
};

/** Returns data for a command line: JSON in single quotes, with single quotes inside it escaped. */
export const quotedJson = (data: object): string => `'${JSON.stringify(data).replaceAll("'", '\\u0027')}'`;

/** Runs command lines on devices that are online in the cloud. Read their answers later with the job's id. */
export const sendWebCliEcho = cloudCall(
  (snList: string[], command: string[]): CloudRequest<{ jobId: string }> => ({
    method: 'POST',
    route: '/service/api/maint/web_cli_echo?access_token=',
    data: { snList, command },
  }),
);

export const getWebCliEchoList = cloudCall(
  (jobId: string): CloudRequest<{ webCliEchoList: WebCliEcho[] }> => ({
    method: 'GET',
    route: route`/service/api/maint/web_cli_echo/list?jobId=${jobId}&access_token=`,
  }),
);

/** What one device answered to `webcliSendCommand`. */
export type CommandEcho = {
  /** "FINISH" once the device has answered. */
  status: string;
  cliResponseList: {
    command: string;
    // biome-ignore lint/suspicious/noExplicitAny: each command answers with a document of its own, or with text
    rsp: any;
    response?: string;
  }[];
};

type Job = { timeOut: number; snList: string[]; commands: string[]; mode?: 'EXEC' };

type RelayFailure = { success: false; msg: string; code?: number; isUnanswered?: true };

/**
 * Has the cloud run command lines on devices, and waits for what they print. Returns an entry for each device, or the
 * reason for a failure. `mode`: any value runs the lines in the devices' privileged mode. `isIntl`: by the service for
 * the international editions.
 */
export const webcliSendCommand = async (
  snList: string[],
  commands: string[],
  timeout = 30000,
  mode?: unknown,
  isIntl = false,
): Promise<CommandEcho[] | RelayFailure> => {
  if (!commands?.length) return { success: false, msg: I18n.t('utils.cmdEmptyError') };
  const { key, userFlag } = store.getState().app.nimboAuth ?? {};
  const service = isIntl ? '/ovraapp/webcli/execcliIntl' : '/ovraapp/webcli/execcli';
  const job: Job = { timeOut: timeout / 1000, snList, commands, mode: mode ? 'EXEC' : undefined };
  try {
    const { webCliEchoList, ...reply } = await send<{ webCliEchoList: CommandEcho[] }>({
      via: 'nimbo4',
      method: 'POST',
      route: service + route`?accessKey=${key}&userFlag=${userFlag}`,
      data: job,
      wait: timeout,
    });
    return reply.code === 0 ? restoreLists(webCliEchoList ?? []) : { ...reply, success: false, msg: reply.msg ?? '' };
  } catch (error) {
    return { ...failed(error), success: false };
  }
};

/** Devices answer a change with a text only if they refuse it, or with the code 0. */
const isRefused = ({ response, rsp }: CommandEcho['cliResponseList'][number]) =>
  !!rsp?.code || (!!response && rsp?.code !== 0);

/** Checks whether commands that change something succeeded on the first device. */
export const webcliCheckSetResult = (result: CommandEcho[] | RelayFailure) => {
  const [echo] = Array.isArray(result) ? result : [];
  if (!echo) return { success: false, msgList: [I18n.t('sceneConfig.networkError')], failCmd: [] };
  const { status, cliResponseList } = echo;
  const refusals = cliResponseList?.filter(isRefused) ?? [];
  const msgList = [
    ...(status === 'FINISH' ? [] : [I18n.t('sceneConfig.controlTimeout')]),
    ...(cliResponseList ? [] : [I18n.t('sceneConfig.notCommandReturned')]),
    ...refusals.map(({ response = '', rsp }): string => rsp?.msg || response),
  ];
  return { success: !msgList.length, msgList, failCmd: refusals.map(({ command }) => command) };
};
