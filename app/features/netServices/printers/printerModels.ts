const plain = (text: string) => text.toLowerCase().replace(/[\s\-_/]+/g, '');

/** Those in whose names every word of the search stands, whatever their blanks and hyphens. */
export const findModels = <T>(models: readonly T[], searched: string, nameOf: (one: T) => string): T[] => {
  const parts = searched.split(/\s+/).map(plain).filter(Boolean);
  return models.filter((one) => {
    const name = plain(nameOf(one));
    return parts.every((part) => name.includes(part));
  });
};
