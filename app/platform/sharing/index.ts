import { shareAsync } from 'expo-sharing';
import { NativeModules, Share } from 'react-native';
import type { ShareContent, Sharing } from './types';

export type * from './types';

const share = async ({ title, text, url, file, mime }: ShareContent) => {
  if (file) {
    await shareAsync(file, { dialogTitle: title, mimeType: mime });
    return true;
  }
  const message = [text, url].filter(Boolean).join('\n');
  return (await Share.share({ title, message })).action !== Share.dismissedAction;
};

const sharing: Sharing = {
  share,
  shareTo: async (application, content) => {
    const direct = NativeModules.ShareModule as
      | { shareTo(to: string, what: ShareContent): Promise<boolean> }
      | undefined;
    return direct ? direct.shareTo(application, content) : share(content);
  },
};

export const { shareTo } = sharing;
export { share };
