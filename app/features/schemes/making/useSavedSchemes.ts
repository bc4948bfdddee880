import { store } from '#/core/store/store';
import { setUserProfile } from '#/core/telemetry/trackEvent';
import { usePages } from '#/core/usePages';
import { demandList } from '#/services/cloud/cloudCall';
import { schemeEdition } from './schemeEdition';
import type { SchemeListEntry } from './schemeRecords';
import { getSchemeList } from './schemeService';

/** The key of all reads of the user's quotes. */
export const schemesKey = (...more: string[]) => ['schemes', ...more];

/** Counts the quotes of a user. */
const countQuotes = (schemeCount: number) => {
  const { account, userFlag } = store.getState().app.nimboAuth ?? {};
  if (account && schemeEdition().isTracked) setUserProfile(`${userFlag}_${account}_`, { schemeCount });
};

const readPage = async (page: number, pageSize: number) => {
  const { success, result, msg } = await getSchemeList(page, pageSize);
  // If the count isn't 0, there must be a list.
  const data = success && result?.count ? demandList(result.list) : [];
  if (success && page === 1) countQuotes(data.length);
  return { success, msg, data, totalCount: result?.count };
};

/** The quotes of the user, page by page. */
export const useSavedSchemes = () =>
  usePages<SchemeListEntry>(schemesKey(store.getState().app.nimboAuth?.account ?? ''), {
    firstPage: 1,
    size: 10,
    read: readPage,
    idOf: ({ schemeId }) => schemeId,
  });
