import { I18n } from '#/core/text/I18n';

/** Texts for the cloud's refusals to sign in, register or change a password. Each says what to do. */
const reasons: Record<number, string> = {
  24: 'account.refusedUnknown',
  1002: 'account.refusedPassword',
  1003: 'account.refusedIncomplete',
  1011: 'account.refusedCode',
  1021: 'account.refusedTaken',
  1045: 'account.refusedTaken',
  1070: 'RegisterIntl.unActivatedEmail',
  6017: 'account.refusedNotBound',
};

export type Reply = { code?: number; msg?: string; isUnanswered?: true };

/** Returns the reason in the user's language if the code is known, else in the cloud's words. */
export const refusalOf = ({ code, msg }: Reply): string => {
  const key = reasons[code ?? 0];
  return key ? I18n.t(key) : msg || I18n.t('common.unknownError');
};

/** The cloud has answered with a refusal. */
export class AccountRefused extends Error {
  name = 'Refused';
  constructor(readonly reply: Reply & { area?: string }) {
    super(refusalOf(reply));
  }
}

/** No answer came. The cloud may have carried out the request. */
export class Unclear extends Error {
  name = 'Unclear';
  constructor() {
    super(I18n.t('account.outcomeUnknown'));
  }
}

/** Returns the reply. Throws if the cloud has refused. */
export const demandDone = <R extends Reply>(reply: R): R => {
  if (reply.code !== 0) throw new AccountRefused(reply);
  return reply;
};

export const messageOf = (error: unknown): string =>
  (error instanceof Error && error.message) || I18n.t('common.unknownError');
