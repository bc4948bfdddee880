const plain = (text: string) => text.toLowerCase().replace(/[\s\-_/]+/g, '');

/** Returns the models whose names contain every searched word, ignoring spaces and hyphens. */
export const findModels = <T>(models: readonly T[], searched: string, nameOf: (item: T) => string): T[] => {
  const parts = searched.split(/\s+/).map(plain).filter(Boolean);
  return models.filter((item) => {
    const name = plain(nameOf(item));
    return parts.every((part) => name.includes(part));
  });
};
