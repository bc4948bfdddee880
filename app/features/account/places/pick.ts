import { folded } from '#/core/text/folded';

/** One of many to choose from. `words`: what else it can be found by. */
export type Pick = { key: string; title: string; note: string; words?: string };

/** How far what was typed is from naming the item: by its code, from its first letter, from a word, or within one. */
const distance = ({ key, title }: Pick, names: string, typed: string) => {
  if (key.toLowerCase() === typed) return 0;
  if (folded(title).startsWith(typed)) return 1;
  return ` ${names}`.includes(` ${typed}`) ? 2 : 3;
};

/** The items with that text in their names, the likeliest first. */
export const matching = <P extends Pick>(items: P[], text: string): P[] => {
  const typed = folded(text.trim());
  if (!typed) return [];
  return items
    .map((item) => ({ item, names: folded(`${item.title} ${item.note} ${item.words ?? ''}`) }))
    .filter(({ names }) => names.includes(typed))
    .map(({ item, names }) => ({ item, at: distance(item, names, typed) }))
    .sort((a, b) => a.at - b.at)
    .map(({ item }) => item);
};
