import { onHappening } from '../simulatedPhone';
import type { Screenshot } from './types';

export type * from './types';

/** Makes pictures readable that are taken on a coarse screen. */
const MIN_SCALE = 2;

const capture = async (element: Element, format: 'png' | 'jpg', quality: number) => {
  const { default: draw } = await import('html2canvas');
  const canvas = await draw(element as HTMLElement, {
    useCORS: true,
    scale: Math.max(window.devicePixelRatio, MIN_SCALE),
    // Shadows would be drawn as grey frames within the cards.
    onclone: (_, copy) => {
      for (const part of copy.querySelectorAll<HTMLElement>('*')) part.style.boxShadow = 'none';
    },
  });
  return canvas.toDataURL(format === 'jpg' ? 'image/jpeg' : 'image/png', quality);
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
