import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { makeChange } from '#/core/changes/writeAndVerify';
import { demandList } from '#/services/cloud/cloudCall';
import type { SchemeListEntry, SchemeResult } from './schemeRecords';
import { copyScheme, deleteScheme, demandLogin, getScheme, getSchemeList } from './schemeService';
import { type SchemeText, schemeText } from './schemeTexts';

// Actions for a saved quote. Each throws its own text, or `Unanswered` if the outcome is unknown.

/** Replaces the error of `work` by a text for the user. */
const failsWith = async <T>(text: SchemeText, work: Promise<T>): Promise<T> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    // If the login has expired, throws that instead.
    demandLogin();
    throw new Error(schemeText(text));
  }
};

export const openScheme = async (id: string | number): Promise<SchemeResult> => {
  const { result } = await getScheme(id);
  if (!result) throw new Error(schemeText('notOpened'));
  return result;
};

const readList = async (size: number) => {
  const { result } = await ensureSuccess(getSchemeList(1, size));
  const count = result?.count ?? 0;
  return { count, list: count ? demandList(result?.list) : [] };
};

const NEWEST_COUNT = 10;

export const readNewestQuotes = async (): Promise<SchemeListEntry[]> => (await readList(NEWEST_COUNT)).list;

/** Copies a quote. `progress` belongs to the list that shows it. */
export const copyQuote = (progress: ChangeProgress, id: string | number): Promise<void> => {
  const planSteps = async () => {
    const oldIds = (await readNewestQuotes()).map(({ schemeId }) => schemeId);
    const isCopied = async () => (await readNewestQuotes()).some(({ schemeId }) => !oldIds.includes(schemeId));
    return [{ run: () => ensureSuccess(copyScheme(id)), isDone: isCopied }];
  };
  return failsWith('notCopied', runSteps(progress, id, planSteps));
};

const MAX_LIST_LENGTH = 1000;

/** Deletes a quote. Succeeds if the whole list no longer has it, even after a refusal. */
export const deleteQuote = (id: string | number): Promise<void> => {
  const isGone = async () => {
    const { list, count } = await readList(MAX_LIST_LENGTH);
    const isThere = list.some(({ schemeId }) => schemeId === id);
    // An incomplete list proves nothing.
    if (!isThere && list.length < count) throw new Unanswered();
    return !isThere;
  };
  return failsWith(
    'notDeleted',
    makeChange(() => ensureSuccess(deleteScheme(id)), isGone),
  );
};
