import { I18n } from '#/core/text/I18n';

/**
 * What the user's language calls a country (by its two letters) or the city of a time zone (by the zone's name). In
 * English, and where the catalogue has no word, it is the name that was given. The words are those of the Unicode tables.
 */
export const placeName = (key: string, name: string): string => {
  const text = I18n.t(`places.${key}`);
  return text.startsWith('places.') ? name : text;
};
