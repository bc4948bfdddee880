const decoded = (url: string) => {
  try {
    return decodeURI(url);
  } catch {
    return url; // a lone "%" is no reason to fail
  }
};

/**
 * Returns the fields of an address, or null if it has none. A value ends at a second "="; a name without "=" has none.
 */
export const getUrlAllParams = (url: string | null | undefined): Record<string, string | undefined> | null => {
  const query = decoded(url ?? '').split('?')[1];
  return query ? Object.fromEntries(query.split('&').map((piece) => piece.split('=', 2))) : null;
};

export const stringTurnBoolen = (value: unknown): boolean => (typeof value === 'boolean' ? value : value === 'true');
