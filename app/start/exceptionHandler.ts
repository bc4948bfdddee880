import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { onUncaughtError } from '#/platform/uncaughtErrors';

/**
 * Shows errors that no code has caught in a dialog. Once the user has closed it, they take their usual course, which
 * may end the application.
 */
export const installExceptionHandler = () =>
  onUncaughtError((error, goOn) => {
    console.log('uncaught error', error);
    const { name, message, stack = '' } = (error ?? {}) as Partial<Error>;
    // Ignore what is no proper error: on Android, passing it on would end the application.
    if (!name) return;
    const text = `${name} ${message} ${stack.replace('\n', ' ')}`;
    // An error that repeats, as in a timer, is shown once.
    if (overlays.list().some(({ entry }) => entry.kind === 'alert' && entry.message === text)) return;
    overlays.show({
      kind: 'alert',
      title: I18n.t('common.errorOccur'),
      message: text,
      buttons: [{ text: 'Close', onPress: goOn }],
    });
  });
