import { I18n } from '#/core/text/I18n';

/** The gallery's sample words stand in its own screens: they are no texts of the application. */
export const words = (english: string, chinese: string) => (I18n.locale.startsWith('zh') ? chinese : english);
