import { searchTextOf } from '#/core/text/searchTextOf';

/** An item of a long list. `words`: other words that find it. */
export type Pick = { key: string; title: string; note: string; words?: string };

/** Rates how well a text fits an item, 0 best: it is the code, begins the title, begins a word, or is within one. */
const rankOf = ({ key, title }: Pick, names: string, searchText: string) => {
  if (key.toLowerCase() === searchText) return 0;
  if (searchTextOf(title).startsWith(searchText)) return 1;
  return ` ${names}`.includes(` ${searchText}`) ? 2 : 3;
};

/** Returns the items whose names contain the text, the likeliest first. */
export const findMatches = <P extends Pick>(items: P[], text: string): P[] => {
  const searchText = searchTextOf(text.trim());
  if (!searchText) return [];
  return items
    .map((item) => ({ item, names: searchTextOf(`${item.title} ${item.note} ${item.words ?? ''}`) }))
    .filter(({ names }) => names.includes(searchText))
    .map(({ item, names }) => ({ item, rank: rankOf(item, names, searchText) }))
    .sort((a, b) => a.rank - b.rank)
    .map(({ item }) => item);
};
