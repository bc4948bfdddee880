import { I18n } from '#/core/text/I18n';

/** Why the cloud refuses to sign somebody in, to register him or to take a new password: each text says what to do. */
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

/** The reason in the user's language as far as the code is known, else in the cloud's own words. */
export const refusalOf = ({ code, msg }: Reply): string => {
  const key = reasons[code ?? 0];
  return key ? I18n.t(key) : msg || I18n.t('common.unknownError');
};

/** The cloud answered, and said no. */
export class AccountRefused extends Error {
  name = 'Refused';
  constructor(readonly reply: Reply & { area?: string }) {
    super(refusalOf(reply));
  }
}

/** No answer came, and the cloud may have done all the same what it was asked to. */
export class Unclear extends Error {
  name = 'Unclear';
  constructor() {
    super(I18n.t('account.outcomeUnknown'));
  }
}

/** The reply, if the cloud did what it was asked to do. */
export const demandDone = <R extends Reply>(reply: R): R => {
  if (reply.code !== 0) throw new AccountRefused(reply);
  return reply;
};

export const messageOf = (error: unknown): string =>
  (error instanceof Error && error.message) || I18n.t('common.unknownError');
