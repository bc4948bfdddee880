import { I18n } from '#/core/text/I18n';

/**
 * Returns the name of a programme in the user's language. The cloud has only English and Chinese names; its name is
 * kept if the catalogue lacks the programme.
 */
export const programName = (key: string, name: string): string => {
  const text = I18n.t(`programmes.${key}`);
  return text.startsWith('programmes.') ? name : text;
};
