import { useEffect, useState } from 'react';
import { searchTextOf } from '#/core/text/searchTextOf';
import { firstWord, type SearchItem } from './SearchItem';
import { searchAll } from './searchAll';

const CLASSES = ['project', 'op', 'product', 'scheme', 'robot'];
export const MAX_PER_CLASS = 3;
const PAUSE_MS = 120;
const SLOW_MS = 600;

/** Until a class has been searched again, results for the previous text stay if they still fit. */
const stillFits =
  (text: string) =>
  ({ inputKeyword, name, details, tags = [] }: SearchItem) =>
    inputKeyword === text || searchTextOf([name, details, ...tags].join(' ')).includes(searchTextOf(firstWord([text])));

type Reached = { text: string; state: 'searching' | 'slow' | 'done'; error?: unknown };

/**
 * Searches for a text while the user types it. Returns the results by class, such as projects and products: those on
 * the phone come at once, those of the cloud are added. Also returns how far the search is, and `retry` to repeat it.
 */
export const useSearch = (text: string) => {
  const [results, setResults] = useState<Record<string, SearchItem[]>>({});
  const [progress, setProgress] = useState<Reached>({ text: '', state: 'done' });
  const [tries, setTries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try searches for the same
  useEffect(() => {
    setProgress({ text, state: 'searching' });
    if (!text) return setResults({});
    let isLatest = true;
    const search = async () => {
      const { results, error } = await searchAll([text], CLASSES, MAX_PER_CLASS, ({ bigClass, items }) => {
        if (isLatest) setResults((shownItems) => ({ ...shownItems, [bigClass]: items }));
      });
      if (!isLatest) return;
      clearTimeout(slow);
      setResults(Object.fromEntries(results.map(({ bigClass, items }) => [bigClass, items])));
      setProgress({ text, state: 'done', error });
    };
    const pause = setTimeout(() => void search(), PAUSE_MS);
    const slow = setTimeout(setProgress, SLOW_MS, { text, state: 'slow' });
    return () => {
      isLatest = false;
      clearTimeout(pause);
      clearTimeout(slow);
    };
  }, [text, tries]);
  const classes = CLASSES.map((bigClass) => ({ bigClass, items: (results[bigClass] ?? []).filter(stillFits(text)) }));
  const { state, error } = progress.text === text ? progress : { state: 'searching', error: undefined };
  return { classes: classes.filter(({ items }) => items.length), state, error, retry: () => setTries(tries + 1) };
};
