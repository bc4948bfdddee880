import { I18n } from '#/core/text/I18n';

/**
 * What the user's language calls a programme. The cloud names them in English and Chinese; what the catalogue doesn't know
 * keeps the cloud's name.
 */
export const programName = (key: string, name: string): string => {
  const text = I18n.t(`programmes.${key}`);
  return text.startsWith('programmes.') ? name : text;
};
