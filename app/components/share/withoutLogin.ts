import { store } from '#/core/store/store';

/** Matches a character of a web address, also where that address is encoded inside another one. */
const char = (plain: string, codes: string) => `(?:${plain}|%(?:25)*(?:${codes}))`;
const fieldEnd = char('[&#]', '26|23');
const fieldPattern = (names: string) =>
  new RegExp(
    `(${char('[?&#]', '3f|26|23')})(?:${names})${char('=', '3d')}(?:(?!${fieldEnd})\\S)*(${char('&', '26')})?`,
    'gi',
  );
const keyFields = fieldPattern('access_?key|access_?token');
const keyFieldsBesideUser = fieldPattern('access_?key|access_?token|key');

const withoutFields = (text: string): string => {
  const removed = text.replace(/userFlag(?:=|%)/i.test(text) ? keyFieldsBesideUser : keyFields, (_, before, after) =>
    after ? before : '',
  );
  // Of two neighbouring keys, one pass removes only the first.
  return removed === text ? text : withoutFields(removed);
};

/** A shorter key could be part of an ordinary word. */
const MIN_KEY_LENGTH = 8;

/**
 * Removes the login key from the addresses in a text, wherever it stands and whatever its name. Beside `userFlag`, the
 * name may also be `key`.
 */
export const withoutLogin = (text: string): string => {
  const key = store.getState().app.nimboAuth?.key ?? '';
  const rest = withoutFields(text);
  return key.length < MIN_KEY_LENGTH ? rest : rest.replaceAll(encodeURIComponent(key), '').replaceAll(key, '');
};
