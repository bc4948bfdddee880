import { I18n } from '#/core/text/I18n';

const reasons: Record<string, string> = {
  timeout: 'components.noAnswerInTime',
  offline: 'components.noConnection',
  session: 'components.loginEnded',
};

type Failure = { kind?: string; message?: string; msg?: string; isOfDevice?: boolean };

/** Returns the reason of a failure in words for the user, or undefined if none is given. */
export const reasonOf = (error: unknown): string | undefined => {
  const { kind, message, msg, isOfDevice } = (error ?? {}) as Failure;
  // The text for `session` is about the login at the cloud, not at a device.
  const reason = isOfDevice && kind === 'session' ? undefined : reasons[kind ?? ''];
  return (reason && I18n.t(reason)) || message || msg;
};
