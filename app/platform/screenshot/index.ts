import { addScreenshotListener } from 'expo-screen-capture';
import type { View } from 'react-native';
import { captureRef, captureScreen } from 'react-native-view-shot';
import type { Screenshot } from './types';

export type * from './types';

/** iPhones return a bare path. */
const asAddress = (path: string) => (path.startsWith('/') ? `file://${path}` : path);

/** In points. An iPhone captures higher views as a white picture, unless it draws them the slow way. */
const MAX_FAST_HEIGHT = 2500;

const heightOf = (view: unknown) =>
  new Promise<number>((resolve) => {
    if (view) (view as View).measure((_x, _y, _width, height) => resolve(height));
    else resolve(0);
  });

const screenshot: Screenshot = {
  // The system reports a screenshot, but not its file, so the screen is captured again.
  startListener: (callback) => {
    addScreenshotListener(async () => {
      const picture = captureScreen({ format: 'jpg', quality: 0.7 });
      callback({ uri: await picture.then(asAddress, () => undefined) });
    });
  },
  captureView: async (view, { format = 'png', quality = 1, wholeContent = false } = {}) => {
    const useRenderInContext = (await heightOf(view.current)) > MAX_FAST_HEIGHT;
    const options = { format, quality, snapshotContentContainer: wholeContent, useRenderInContext };
    return asAddress(await captureRef(view, options));
  },
};

export const { startListener, captureView } = screenshot;
