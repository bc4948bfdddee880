const field = (names: string) => new RegExp(`([?&])(?:${names})=[^&#\\s]*(&)?`, 'gi');
const keys = field('access_?key|access_?token');
const keysBesideUser = field('access_?key|access_?token|key');

/**
 * A text as it may leave the application: the addresses in it no longer carry the login key, wherever in them it stood.
 * Beside a user flag the key may also be called `key`.
 */
export const withoutLogin = (text: string): string => {
  const pattern = /[?&]userFlag=/i.test(text) ? keysBesideUser : keys;
  const removed = text.replace(pattern, (_, before: string, after?: string) => (after ? before : ''));
  // Of two keys in a row the first pass leaves the second.
  return removed === text ? text : withoutLogin(removed);
};
