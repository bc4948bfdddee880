import type { ShareContent } from '#/platform/sharing';
import { type WechatShareMessage, withoutLoginKeys } from './shareToWechat';

/** What other applications get of a message that was made for WeChat. */
export const toShareContent = (message: WechatShareMessage): ShareContent => {
  const { type, title, description, webpageUrl, imageUrl, filePath, url } = withoutLoginKeys(message);
  if (type === 'text') return { text: description };
  if (type === 'imageFile' || type === 'imageResource') return { title, file: imageUrl, mime: 'image/png' };
  if (type === 'file') return { title, file: filePath };
  return { title, text: description, url: url || webpageUrl || imageUrl };
};
