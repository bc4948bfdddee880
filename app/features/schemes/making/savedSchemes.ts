import type { SchemeResult } from './schemeRecords';
import { copyScheme, deleteScheme, getScheme, getSchemeCount, getSchemeList } from './schemeService';
import { schemeText } from './schemeTexts';

// What the user does with a saved quote. Each fails with the words for it.

export const openScheme = async (id: string | number): Promise<SchemeResult> => {
  const { result } = await getScheme(id);
  if (!result) throw new Error(schemeText('notOpened'));
  return result;
};

/** When the answer is lost, there is one quote more if it was copied. */
export const copySaved = async (id: string | number): Promise<void> => {
  const before = await getSchemeCount();
  if ((await copyScheme(id)).success) return;
  const after = await getSchemeCount();
  const isCopied = before.success && after.success && (after.schemeCount ?? 0) > (before.schemeCount ?? 0);
  if (!isCopied) throw new Error(schemeText('notCopied'));
};

const ALL = 1000;

/** What the whole list no longer has is deleted, whoever did it. A refusal alone may have any reason. */
export const deleteSaved = async (id: string | number): Promise<void> => {
  if ((await deleteScheme(id)).success) return;
  const { list, count } = (await getSchemeList(1, ALL)).result ?? {};
  const isGone = list && list.length === count && !list.some(({ schemeId }) => schemeId === id);
  if (!isGone) throw new Error(schemeText('notDeleted'));
};
