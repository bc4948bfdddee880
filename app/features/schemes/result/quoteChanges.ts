import { hashKey } from '@tanstack/react-query';
import { ensureSuccess, Refused, sayNothingSent } from '#/core/changes/ensureSuccess';
import { type EarlierSave, noteIfAnswered } from '#/core/changes/noteIfAnswered';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { getRealPrice, getScheme, saveScheme } from '../making/schemeService';
import { addRows } from './quoteRows';

/** Returns whether two values are equal, whatever the order of their fields. */
export const isSame = (value: unknown, other: unknown): boolean => hashKey([value]) === hashKey([other]);

type Rows = SchemeDeviceRow[];

/** Returns the row with the same number. */
const findRow = (rows: Rows, { index }: SchemeDeviceRow) => rows.find((row) => row.index === index);

/** Returns the current rows with only the user's changes, which lead from `before` to `after`. Adds no rows. */
const changedRows = (before: Rows, after: Rows, current: Rows): Rows =>
  current.flatMap((row) => {
    const oldRow = findRow(before, row);
    const newRow = findRow(after, row);
    if (!oldRow) return row;
    return newRow ? { ...row, ...changedIn(newRow, oldRow) } : [];
  });

const withoutNumber = (row: SchemeDeviceRow): SchemeDeviceRow => ({ ...row, index: 0 });

/**
 * Returns the cloud's current quote with only the user's changes, which lead from `before` to `after`. If it has them
 * already, nothing changes.
 */
const mergeQuote = (before: SchemeResult, after: SchemeResult, current: SchemeResult): SchemeResult => {
  const { devices: devicesBefore, selfdefine_devices: ownRowsBefore = [], ...fieldsBefore } = before;
  const { devices: devicesAfter, selfdefine_devices: ownRowsAfter = [], ...fieldsAfter } = after;
  const { devices, selfdefine_devices: ownRows } = current;
  const quote: SchemeResult = {
    // A new quote has fields that only the phone knows. The first save sends them to the cloud.
    ...fieldsAfter,
    ...current,
    ...changedIn(fieldsAfter, fieldsBefore),
    devices: changedRows(devicesBefore, devicesAfter, devices),
    ...(ownRows && { selfdefine_devices: changedRows(ownRowsBefore, ownRowsAfter, ownRows) }),
  };
  const isNew = (row: SchemeDeviceRow) => !findRow(ownRowsBefore, row);
  const storedRows = (ownRows ?? []).filter(isNew).map(withoutNumber);
  const isStored = (row: SchemeDeviceRow) => storedRows.some((storedRow) => isSame(storedRow, withoutNumber(row)));
  const addedRows = ownRowsAfter.filter((row) => isNew(row) && !isStored(row));
  return addedRows.length ? addRows(quote, addedRows) : quote;
};

/** Reads a quote with its cost prices. */
const getWithCost: typeof getScheme = async (id) => {
  const { realPriceResult: result, ...reply } = await getRealPrice(id);
  return { ...reply, result };
};

/**
 * Stores how the user has changed a quote from `before` to `after`, and returns the quote as it is then. What was
 * changed elsewhere meanwhile stays, unless an earlier save got no answer. `withCost`: the changes include cost prices.
 */
export const storeQuote = async (
  before: SchemeResult,
  after: SchemeResult,
  withCost = false,
  earlierSave: EarlierSave = {},
): Promise<SchemeResult> => {
  const wasUnanswered = !!earlierSave.isUnanswered;
  const merge = (current: SchemeResult) => mergeQuote(wasUnanswered ? current : before, after, current);
  const readQuote = async () => {
    const { result } = await ensureSuccess((withCost ? getWithCost : getScheme)(before.schemeId));
    if (!result) throw new Error(notSaved());
    return result;
  };
  let sentQuote = after;
  const save = async () => {
    sentQuote = merge(await readQuote().catch(sayNothingSent));
    if (!(await ensureSuccess(saveScheme(sentQuote)))) throw new Refused(notSaved());
  };
  const isSaved = async () => {
    const currentQuote = await readQuote();
    return isSame(merge(currentQuote), currentQuote);
  };
  await noteIfAnswered(earlierSave, writeAndVerify(save, isSaved));
  // Only the phone has some of the fields.
  return merge(await readQuote().catch(() => sentQuote));
};

const notSaved = () => I18n.t('makeSchemes.solutionSaveFailedTry');
