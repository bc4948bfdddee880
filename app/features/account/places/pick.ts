import { searchTextOf } from '#/core/text/searchTextOf';

/** An item of a long list. `words`: other words that find it. */
export type Pick = { key: string; title: string; note: string; words?: string };

/** Rates how well the typed text fits, best first: it is the code, begins the title, begins a word, or is within one. */
const distance = ({ key, title }: Pick, names: string, typed: string) => {
  if (key.toLowerCase() === typed) return 0;
  if (searchTextOf(title).startsWith(typed)) return 1;
  return ` ${names}`.includes(` ${typed}`) ? 2 : 3;
};

/** Returns the items whose names contain the text, the likeliest first. */
export const matching = <P extends Pick>(items: P[], text: string): P[] => {
  const typed = searchTextOf(text.trim());
  if (!typed) return [];
  return items
    .map((item) => ({ item, names: searchTextOf(`${item.title} ${item.note} ${item.words ?? ''}`) }))
    .filter(({ names }) => names.includes(typed))
    .map(({ item, names }) => ({ item, at: distance(item, names, typed) }))
    .sort((a, b) => a.at - b.at)
    .map(({ item }) => item);
};
