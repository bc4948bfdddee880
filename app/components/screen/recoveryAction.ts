import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** A failure that is mended elsewhere in the application: `action` names the way there. */
export class Mendable extends Error {
  constructor(
    message: string,
    readonly action: string,
    readonly onAction: () => void,
  ) {
    super(message);
  }
}

/**
 * The next step after a failure: what mends it, trying again, or signing in where nobody is signed in and the cloud asks for
 * that. `isRemote`: the cloud was asked, whatever the error says.
 */
export const recoveryAction = (
  error: unknown,
  onRetry?: () => unknown,
  isRemote = false,
): { action: string; onAction?: () => void } => {
  if (error instanceof Mendable) return error;
  const { message, msg } = (error ?? {}) as { message?: string; msg?: string };
  // Devices have sessions of their own, and their words for them.
  const needsLogin = isRemote || (message || msg) === I18n.t('cloudCommon.sessionNotValid');
  if (needsLogin && !store.getState().app.nimboAuth)
    return { action: I18n.t('components.login'), onAction: () => navigate('Login') };
  return { action: I18n.t('common.retry'), onAction: onRetry && (() => void onRetry()) };
};
