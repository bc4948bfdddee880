import { I18n } from '#/core/text/I18n';

const reasons: Record<string, string> = {
  timeout: 'components.noAnswerInTime',
  offline: 'components.noConnection',
  session: 'components.loginEnded',
};

type Failure = { kind?: string; message?: string; msg?: string; isOfDevice?: boolean };

/** Why something failed, in words for the user; undefined when nothing says so. */
export const reasonOf = (error: unknown): string | undefined => {
  const { kind, message, msg, isOfDevice } = (error ?? {}) as Failure;
  // A device's session is no login of the user's.
  const reason = isOfDevice && kind === 'session' ? undefined : reasons[kind ?? ''];
  return (reason && I18n.t(reason)) || message || msg;
};
