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

/** Searches while the user types. The phone's own results are shown at once, the cloud's are added. */
export const useSearch = (text: string) => {
  const [results, setResults] = useState<Record<string, SearchItem[]>>({});
  const [reached, setReached] = useState<Reached>({ text: '', state: 'done' });
  const [tries, setTries] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try searches for the same
  useEffect(() => {
    setReached({ text, state: 'searching' });
    if (!text) return setResults({});
    let current = true;
    const search = async () => {
      const { results, error } = await searchAll([text], CLASSES, MAX_PER_CLASS, ({ bigClass, items }) => {
        if (current) setResults((shownItems) => ({ ...shownItems, [bigClass]: items }));
      });
      if (!current) return;
      clearTimeout(slow);
      setResults(Object.fromEntries(results.map(({ bigClass, items }) => [bigClass, items])));
      setReached({ text, state: 'done', error });
    };
    const pause = setTimeout(() => void search(), PAUSE_MS);
    const slow = setTimeout(setReached, SLOW_MS, { text, state: 'slow' });
    return () => {
      current = false;
      clearTimeout(pause);
      clearTimeout(slow);
    };
  }, [text, tries]);
  const classes = CLASSES.map((bigClass) => ({ bigClass, items: (results[bigClass] ?? []).filter(stillFits(text)) }));
  const { state, error } = reached.text === text ? reached : { state: 'searching', error: undefined };
  return { classes: classes.filter(({ items }) => items.length), state, error, retry: () => setTries(tries + 1) };
};
