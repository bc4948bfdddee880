import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { makeChange } from '#/core/changes/writeAndVerify';
import { demandList } from '#/services/cloud/cloudCall';
import type { SchemeListEntry, SchemeResult } from './schemeRecords';
import { copyScheme, deleteScheme, demandLogin, getScheme, getSchemeList } from './schemeService';
import { type SchemeText, schemeText } from './schemeTexts';

// What the user does with a saved quote. Each fails with the words for it, unless nobody knows whether it was done.

const failsWith = async <T>(text: SchemeText, work: Promise<T>): Promise<T> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    // Who has to sign in first learns that.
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

export const readNewest = async (): Promise<SchemeListEntry[]> => (await readList(NEWEST_COUNT)).list;

/** `begun` lasts as long as the list that the quote stands in. */
export const copySaved = (begun: ChangeProgress, id: string | number): Promise<void> => {
  const settle = async () => {
    const others = (await readNewest()).map(({ schemeId }) => schemeId);
    const isCopied = async () => (await readNewest()).some(({ schemeId }) => !others.includes(schemeId));
    return [{ run: () => ensureSuccess(copyScheme(id)), isDone: isCopied }];
  };
  return failsWith('notCopied', runSteps(begun, id, settle));
};

const MAX_LIST_LENGTH = 1000;

/** What the whole list no longer has is deleted, whoever did it. A refusal alone may have any reason. */
export const deleteSaved = (id: string | number): Promise<void> => {
  const isGone = async () => {
    const { list, count } = await readList(MAX_LIST_LENGTH);
    const isThere = list.some(({ schemeId }) => schemeId === id);
    // A part of the list doesn't tell.
    if (!isThere && list.length < count) throw new Unanswered();
    return !isThere;
  };
  return failsWith(
    'notDeleted',
    makeChange(() => ensureSuccess(deleteScheme(id)), isGone),
  );
};
