import { saveToAlbum } from '../album/index.web';
import { plainText } from '../plainText';
import { systemSheet } from '../systemSheet';
import type { ShareContent, Sharing } from './types';

export type * from './types';

const send = async (to: string, { title, text, url, file }: ShareContent) => {
  const message = plainText([title, text, url, file?.slice(0, 100)].filter(Boolean).join('\n'));
  const choices = [{ value: 'send', label: 'Send' }];
  if (file) choices.push({ value: 'save', label: 'Save on this computer' });
  const choice = await systemSheet({ title: to, message, choices });
  if (choice?.value === 'save' && file) await saveToAlbum(file);
  return choice !== null;
};

const sharing: Sharing = {
  share: (content) => send('Share', content),
  shareTo: (application, content) => send(`Share with ${application}`, content),
};

export const { share, shareTo } = sharing;
