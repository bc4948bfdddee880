import { I18n } from '#/core/text/I18n';

/** The gallery's sample words are in its own screens, not in the text catalogue. */
export const words = (english: string, chinese: string) => (I18n.locale.startsWith('zh') ? chinese : english);
