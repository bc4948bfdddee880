import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { onUncaughtError } from '#/platform/uncaughtErrors';

/** Shows what went wrong, and lets it take its course once the user has read it. */
export const installExceptionHandler = () =>
  onUncaughtError((error, goOn) => {
    console.log('uncaught error', error);
    const { name, message, stack = '' } = (error ?? {}) as Partial<Error>;
    // Passed on, it would end the application on Android.
    if (!name) return;
    const text = `${name} ${message} ${stack.replace('\n', ' ')}`;
    // What fails again and again, such as a timer, says so once.
    if (overlays.list().some(({ entry }) => entry.kind === 'alert' && entry.message === text)) return;
    overlays.show({
      kind: 'alert',
      title: I18n.t('common.errorOccur'),
      message: text,
      buttons: [{ text: 'Close', onPress: goOn }],
    });
  });
