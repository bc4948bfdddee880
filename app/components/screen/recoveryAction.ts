import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

/** An error that the user can settle on another screen. `action`: the label of the button that opens it. */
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
 * Returns the next step after a failure: that of a `Mendable`, signing in if the cloud needs a login and there is none,
 * or trying again. `isRemote`: the cloud needs one, whatever the error says.
 */
export const recoveryAction = (
  error: unknown,
  onRetry?: () => unknown,
  isRemote = false,
): { action: string; onAction?: () => void } => {
  if (error instanceof Mendable) return error;
  const { message, msg } = (error ?? {}) as { message?: string; msg?: string };
  // An ended session at a device has another message.
  const needsLogin = isRemote || (message || msg) === I18n.t('cloudCommon.sessionNotValid');
  if (needsLogin && !store.getState().app.nimboAuth)
    return { action: I18n.t('components.login'), onAction: () => navigate('Login') };
  return { action: I18n.t('common.retry'), onAction: onRetry && (() => void onRetry()) };
};
