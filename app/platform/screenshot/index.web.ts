import { onHappening } from '../simulatedPhone';
import type { Screenshot } from './types';

export type * from './types';

const capture = async (element: Element, format: 'png' | 'jpg', quality: number) => {
  const { captureRef } = await import('react-native-view-shot');
  return captureRef(element as never, { format, quality, result: 'data-uri' });
};

const screenshot: Screenshot = {
  startListener: (callback) => {
    onHappening('screenshot', async () => callback({ uri: await capture(document.body, 'jpg', 0.7) }));
  },
  captureView: (view, { format = 'png', quality = 1, wholeContent = false } = {}) => {
    const element = view.current as Element | null;
    if (!element) return Promise.reject(new Error('The view is not on the screen'));
    return capture((wholeContent && element.firstElementChild) || element, format, quality);
  },
};

export const { startListener, captureView } = screenshot;
