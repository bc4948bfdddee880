import { I18n } from '#/core/text/I18n';

const reasons: Record<string, string> = {
  timeout: 'components.noAnswerInTime',
  offline: 'components.noConnection',
  session: 'components.loginEnded',
};

/** Why something failed, in words for the user; undefined when nothing says so. */
export const reasonOf = (error: unknown): string | undefined => {
  const { kind, message, msg } = (error ?? {}) as { kind?: string; message?: string; msg?: string };
  return (kind && reasons[kind] && I18n.t(reasons[kind])) || message || msg;
};
