/*
 * Gathers what the rest of the application uses of the search, and connects the engines with their
 * classes. Importing it registers none of them; that takes a call of `initEngines`.
 */
import { productEngine, schemeEngine } from './mall';
import { projectEngine } from './projects';
import { questionEngine } from './questions';
import { screenEngine } from './screens';
import { addSearchEngine } from './searchAll';

export { openProjectsWith } from './projectOpener';
export { getQuestions } from './questions';
export type { SearchEngine, SearchItem } from './SearchItem';
export { getWebviewIdxs } from './screens';
export { addSearchEngine, searchAll } from './searchAll';
export { type SearchRequest, searchNavigateHandler } from './searchNavigateHandler';

/**
 * Each name equals the `bigClass` that its engine answers with. `MoreSearch` passes such a name to
 * `searchAll` to search one class.
 */
export const initEngines = () => {
  addSearchEngine('project', projectEngine);
  addSearchEngine('product', productEngine);
  addSearchEngine('op', screenEngine);
  addSearchEngine('scheme', schemeEngine);
  addSearchEngine('robot', questionEngine);
};
