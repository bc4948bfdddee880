import { addScreenshotListener } from 'expo-screen-capture';
import { captureRef, captureScreen } from 'react-native-view-shot';
import type { Screenshot } from './types';

export type * from './types';

/** iPhones give the bare path. */
const asAddress = (path: string) => (path.startsWith('/') ? `file://${path}` : path);

const screenshot: Screenshot = {
  // The system says that a screenshot was taken, not where it lies: the screen is taken once more.
  startListener: (callback) => {
    addScreenshotListener(async () => {
      const picture = captureScreen({ format: 'jpg', quality: 0.7 });
      callback({ uri: await picture.then(asAddress, () => undefined) });
    });
  },
  captureView: async (view, { format = 'png', quality = 1, wholeContent = false } = {}) =>
    asAddress(await captureRef(view, { format, quality, snapshotContentContainer: wholeContent })),
};

export const { startListener, captureView } = screenshot;
