import { AssetField, getPermissionsAsync, Query } from 'expo-media-library';
import { addScreenshotListener } from 'expo-screen-capture';
import { captureRef } from 'react-native-view-shot';
import type { Screenshot } from './types';

export type * from './types';

/** The system only says that a screenshot was taken: it is the newest picture whose place has one of the names. */
const newest = async (keywords: string[]): Promise<string | undefined> => {
  if (!(await getPermissionsAsync()).granted) return undefined;
  const [asset] = await new Query().orderBy({ key: AssetField.CREATION_TIME, ascending: false }).limit(1).exe();
  const uri = await asset?.getUri();
  const place = `${uri} ${await asset?.getFilename()}`.toLowerCase();
  return keywords.some((word) => place.includes(word)) ? uri : undefined;
};

const screenshot: Screenshot = {
  startListener: (callback, keywords) => {
    const words = keywords.toLowerCase().split(',');
    addScreenshotListener(async () => callback({ uri: await newest(words).catch(() => undefined) }));
  },
  captureView: (view, { format = 'png', quality = 1, wholeContent = false } = {}) =>
    captureRef(view, { format, quality, result: 'tmpfile', snapshotContentContainer: wholeContent }),
};

export const { startListener, captureView } = screenshot;
