import { shareAsync } from 'expo-sharing';
import { Linking, Share } from 'react-native';
import { plainText } from '../plainText';
import type { ShareContent, Sharing } from './types';

export type * from './types';

const messageOf = ({ text, url }: ShareContent) => plainText([text, url].filter(Boolean).join('\n'));

const share = async (content: ShareContent) => {
  const { title, file, mime } = content;
  if (file) {
    await shareAsync(file, { dialogTitle: title, mimeType: mime });
    return true;
  }
  const { action } = await Share.share({ title, message: messageOf(content) }, { subject: title });
  return action !== Share.dismissedAction;
};

/** Links that open an application with a message. */
const addresses: Record<string, (message: string, title: string) => string> = {
  'com.whatsapp': (message) => `https://wa.me/?text=${message}`,
  'com.twitter.android': (message) => `https://twitter.com/intent/tweet?text=${message}`,
  'com.google.android.gm': (message, title) => `mailto:?subject=${title}&body=${message}`,
};

const sharing: Sharing = {
  share,
  shareTo: (application, content) => {
    const address = content.file ? undefined : addresses[application];
    if (!address) return share(content);
    const [message, title] = [messageOf(content), content.title ?? ''].map(encodeURIComponent);
    return Linking.openURL(address(message ?? '', title ?? '')).then(
      () => true,
      () => share(content),
    );
  },
};

export const { shareTo } = sharing;
export { share };
