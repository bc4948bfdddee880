/*
 * Maps a message by its `type` to the fields of a general share, working on what
 * `withoutLoginKeys` returns.
 */
import type { ShareContent } from '#/platform/sharing';
import { type WechatShareMessage, withoutLoginKeys } from './shareToWechat';

/** Turns a message for WeChat into one for other applications. */
export const toShareContent = (message: WechatShareMessage): ShareContent => {
  const { type, title, description, webpageUrl, imageUrl, filePath, url } = withoutLoginKeys(message);
  if (type === 'text') return { text: description };
  if (type === 'imageFile' || type === 'imageResource') return { title, file: imageUrl, mime: 'image/png' };
  if (type === 'file') return { title, file: filePath };
  // Each other type lands here. `||` also skips an empty `url`, so the next filled address counts.
  return { title, text: description, url: url || webpageUrl || imageUrl };
};
