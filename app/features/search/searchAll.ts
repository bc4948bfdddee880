import type { SearchClass, SearchEngine } from './SearchItem';

const MAX_RUNNING_ENGINES = 3;

const engines = new Map<string, SearchEngine>();

export const addSearchEngine = (name: string, engine: SearchEngine) => engines.set(name, engine);

type SearchResult = {
  success: boolean;
  msg: string;
  input: string[];
  results: SearchClass[];
  /** Why one of the classes could not be searched. */
  error?: unknown;
};

/**
 * Runs all search engines (functions that each search one class, such as projects), a few at a time, and returns their
 * results by class, in the order of `classes`. Passes each class to `onClass` as soon as it is found. The class of an
 * engine that fails stays empty. `error` has the first reason that an engine returns; one that throws is only logged.
 */
export const searchAll = async (
  words: string[],
  classes: string[],
  limit: number,
  onClass?: (foundSearchClass: SearchClass) => void,
): Promise<SearchResult> => {
  if (!words.length) return { success: false, msg: '参数错了', input: words, results: [] };
  const results = classes.map((bigClass): SearchClass => ({ bigClass, items: [] }));
  let failure: unknown;
  const waitingEngines = [...engines.values()];
  const runEngines = async () => {
    for (let engine = waitingEngines.shift(); engine; engine = waitingEngines.shift()) {
      try {
        const { success, bigClass, items, error } = await engine(words, limit, 0);
        const classResults = results.find((searchClass) => searchClass.bigClass === bigClass);
        if (classResults) failure ??= error;
        if (!success || !classResults) continue;
        classResults.items = items;
        onClass?.(classResults);
      } catch (error) {
        console.log('取数据发生错误', error instanceof Error ? error.message : error);
      }
    }
  };
  await Promise.all(Array.from({ length: MAX_RUNNING_ENGINES }, runEngines));
  return { success: true, msg: '', input: words, results, error: failure };
};
