import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { switchCodes } from '#/services/switch/SwitchPort';

/** The phone doesn't reach the switch. */
export class Unreached extends Error {}

type Reply = { code?: number; msg?: string };

/** A reply that is one; otherwise it fails, with the switch's own words or those of `failure`. */
export const demand = <T extends Reply>(reply: T, failure = 'switch.portModFail'): T => {
  if (reply.code === switchCodes.unreachable) throw new Unreached(reply.msg);
  if (reply.code !== 0) throw new Error(reply.msg || I18n.t(failure));
  return reply;
};

/** In milliseconds: so long a switch can be silent after a change, and the phone too when its own way leads over it. */
const SILENCE = 6000;
const PACE = { every: 2000, tries: 6 };

const isLost = ({ code = -1 }: Reply) => code < 0 || code === switchCodes.pageFailed;

/** The same for a write. Its answer can get lost although the deed is done: then `isDone` asks the switch itself. */
export const demandDone = async (reply: Reply, isDone: () => Promise<boolean>, failure?: string) => {
  if (!isLost(reply)) return void demand(reply, failure);
  await commonDelay(SILENCE);
  const answer = await poll(
    () => isDone().catch(() => undefined),
    (is) => is !== undefined,
    PACE,
  );
  if (answer === undefined) demand(reply, failure);
  if (!answer) throw new Error(I18n.t(failure ?? 'switch.portModFail'));
};
