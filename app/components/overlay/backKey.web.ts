import { addBackListener } from '#/platform/phone';

/**
 * Calls the handler when the user goes back in the browser or presses Escape. It returns true if it has handled that.
 */
export const onBackKey = (handler: () => boolean) => {
  const listener = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.isComposing || !handler()) return;
    event.preventDefault();
    event.stopPropagation();
  };
  document.addEventListener('keydown', listener, true);
  const back = addBackListener(handler);
  return () => {
    document.removeEventListener('keydown', listener, true);
    back.remove();
  };
};
