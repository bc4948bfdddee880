import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CommandEcho, webcliCheckSetResult, webcliSendCommand } from '#/services/cloud/commandRelay';

// Where the cloud has no call of its own, it passes command lines on to a device.

/** A device's answer to one line: a document, or text. */
export type Echo = CommandEcho['cliResponseList'][number];

const send = (network: NetworkRecord, sn: string, lines: string[], wait?: number) =>
  inGroup(network, () => webcliSendCommand([sn], lines, wait, undefined, network.isTolvarDemo));

/** Returns a device's answer to each line, in the same order. Throws if the device can't be reached. */
export const askByRelay = async (
  network: NetworkRecord,
  sn: string,
  lines: string[],
  wait?: number,
): Promise<(Echo | undefined)[]> => {
  const echoes = await send(network, sn, lines, wait);
  if (!Array.isArray(echoes)) throw new Error(echoes.msg);
  const [echo] = echoes;
  if (echo?.status !== 'FINISH') throw new Error(I18n.t('sceneConfig.controlTimeout'));
  const { cliResponseList: answers = [] } = echo;
  // The only answer needn't repeat its line.
  return lines.length === 1 ? [answers[0]] : lines.map((line) => answers.find(({ command }) => command === line));
};

/**
 * Changes settings of a device with command lines that the cloud passes on to it. Sends all lines at once, because the
 * first may take the device off the Internet. Throws if the device refuses a line, if no answer comes, or if the user
 * may only look at the network.
 */
export const changeByRelay = async (
  network: NetworkRecord,
  sn: string,
  lines: string[],
  wait?: number,
): Promise<void> => {
  await demandWriting(network);
  const echoes = (await ensureSuccess<CommandEcho[] | object>(send(network, sn, lines, wait))) as CommandEcho[];
  const { success, msgList, failCmd } = webcliCheckSetResult(echoes);
  if (success) return;
  const reason = msgList.join('\n');
  const hasOtherLines = failCmd.length < lines.length;
  // If the device hasn't finished, `msgList` also says so.
  const hasFinished = msgList.length === failCmd.length;
  if (hasOtherLines && !hasFinished) throw new Unanswered(reason);
  const code = echoes[0]?.cliResponseList.find(({ rsp }) => rsp?.code)?.rsp.code;
  throw new Refused(hasOtherLines ? I18n.t('createNet.partlySaved', { reason }) : reason, code);
};
