import { I18n } from '#/core/text/I18n';
import { switchCodes } from '#/services/switch/SwitchPort';

/** The phone doesn't reach the switch. */
export class Unreached extends Error {}

/** A reply that is one; otherwise it fails, with the switch's own words or those of `failure`. */
export const demand = <T extends { code?: number; msg?: string }>(reply: T, failure = 'switch.portModFail'): T => {
  if (reply.code === switchCodes.unreachable) throw new Unreached(reply.msg);
  if (reply.code !== 0) throw new Error(reply.msg || I18n.t(failure));
  return reply;
};
