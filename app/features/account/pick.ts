/** One of many to choose from. `words`: what else it can be found by. */
export type Pick = { key: string; title: string; note: string; words?: string };

/** "Türkiye" is found by "turk". */
const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036F]/g, '')
    .toLowerCase();

/** How far what was typed is from naming the item: by its code, from its first letter, from a word, or within one. */
const distance = ({ key, title }: Pick, names: string, typed: string) => {
  if (key.toLowerCase() === typed) return 0;
  if (plain(title).startsWith(typed)) return 1;
  return ` ${names}`.includes(` ${typed}`) ? 2 : 3;
};

/** The items with that text in their names, the likeliest first. */
export const matching = <P extends Pick>(items: P[], text: string): P[] => {
  const typed = plain(text.trim());
  if (!typed) return [];
  return items
    .map((item) => ({ item, names: plain(`${item.title} ${item.note} ${item.words ?? ''}`) }))
    .filter(({ names }) => names.includes(typed))
    .map(({ item, names }) => ({ item, at: distance(item, names, typed) }))
    .sort((a, b) => a.at - b.at)
    .map(({ item }) => item);
};
