import { I18n } from '#/core/text/I18n';

/**
 * Returns the name of a country (`key`: its two letters) or of a time zone's city (`key`: the zone's name) in the
 * user's language. In English, or if the catalogue lacks it, returns `name`. The catalogue has the names of the Unicode
 * tables.
 */
export const placeName = (key: string, name: string): string => {
  const text = I18n.t(`places.${key}`);
  return text.startsWith('places.') ? name : text;
};
