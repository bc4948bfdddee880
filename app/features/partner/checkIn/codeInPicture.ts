import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import { codeFromPicture } from '#/features/appPages';

/** Returns the event's code from a picture that the user chooses. Tells him if it shows none. */
export const codeInPicture = async (): Promise<string | undefined> => {
  const text = await codeFromPicture();
  if (text === undefined) return;
  if (text && /^[A-Za-z0-9]{1,8}$/.test(text)) return text;
  tell('common.notice', I18n.t(text ? 'Workshop.scanCodeTip1' : 'utils.qrCodeNotLegal'));
};
