const simplify = (text: string) => text.toLowerCase().replace(/[\s\-_/]+/g, '');

/** Returns the models whose names contain every searched word, ignoring spaces and hyphens. */
export const findModels = <T>(models: readonly T[], searchText: string, nameOf: (item: T) => string): T[] => {
  const searchedWords = searchText.split(/\s+/).map(simplify).filter(Boolean);
  return models.filter((item) => {
    const name = simplify(nameOf(item));
    return searchedWords.every((word) => name.includes(word));
  });
};
