import { hashKey } from '@tanstack/react-query';
import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { getRealPrice, getScheme, saveScheme } from '../making/schemeService';

/** Ignores the order of fields. */
export const isSame = (value: unknown, other: unknown): boolean => hashKey([value]) === hashKey([other]);

type Rows = SchemeDeviceRow[];

const find = (rows: Rows, { index }: SchemeDeviceRow) => rows.find((row) => row.index === index);

const unnumbered = (row: SchemeDeviceRow): SchemeDeviceRow => ({ ...row, index: 0 });

const changeList = (before: Rows, after: Rows, current: Rows): Rows => {
  const keptRows = current.flatMap((row) => {
    const oldQuote = find(before, row);
    const newQuote = find(after, row);
    if (!oldQuote) return row;
    return newQuote ? { ...row, ...changedIn(newQuote, oldQuote) } : [];
  });
  // An earlier attempt may have stored some of the new rows already.
  const unknown = current.filter((row) => !find(before, row)).map(unnumbered);
  const added = after.filter((row) => !find(before, row) && !unknown.some((one) => isSame(one, unnumbered(row))));
  return [...keptRows, ...added];
};

/** Returns the cloud's current quote with only the user's changes. */
const changeQuote = (before: SchemeResult, after: SchemeResult, currentQuote: SchemeResult): SchemeResult => {
  const { devices, selfdefine_devices: customRows, ...rest } = after;
  const { devices: devicesBefore, selfdefine_devices: ownBefore, ...restBefore } = before;
  const devicesNow = changeList(devicesBefore, devices, currentQuote.devices);
  const ownNow = changeList(ownBefore ?? [], customRows ?? [], currentQuote.selfdefine_devices ?? []);
  // Another user may have added rows with the same numbers.
  const taken = new Set(devicesNow.map(({ index }) => index));
  const numbered = ownNow.map((row) => {
    const index = taken.has(row.index) ? Math.max(...taken) + 1 : row.index;
    taken.add(index);
    return { ...row, index };
  });
  return {
    // A new quote has fields that only the phone knows. The first save sends them to the cloud.
    ...rest,
    ...currentQuote,
    ...changedIn(rest, restBefore),
    devices: devicesNow,
    ...((numbered.length || currentQuote.selfdefine_devices) &&
      ({ selfdefine_devices: numbered } satisfies Partial<SchemeResult>)),
  };
};

const getWithCost: typeof getScheme = async (id) => {
  const { realPriceResult: result, ...reply } = await getRealPrice(id);
  return { ...reply, result };
};

/**
 * Stores the user's changes and returns the resulting quote. `progress` belongs to the form. `withCost`: the changes include cost
 * prices.
 */
export const storeQuote = async (
  progress: ChangeProgress,
  before: SchemeResult,
  after: SchemeResult,
  withCost = false,
): Promise<SchemeResult> => {
  const read = async () => {
    const { result } = await ensureSuccess((withCost ? getWithCost : getScheme)(before.schemeId));
    if (!result) throw new Error(notSaved());
    return result;
  };
  /** What was sent last. Its rows may have other numbers than in the form. */
  let sentQuote = after;
  const change = (from: SchemeResult, to: SchemeResult): Step => {
    // The cloud's quote before the write, and the one that was sent. Their rows may have other numbers than `from` and `to`.
    let [oldQuote, newQuote] = [from, to];
    return {
      run: async () => {
        oldQuote = await read().catch((error) => {
          // Nothing was written yet, so the outcome isn't unknown.
          throw error instanceof Unanswered ? new Error(error.message) : error;
        });
        newQuote = changeQuote(from, to, oldQuote);
        sentQuote = newQuote;
        if (!(await ensureSuccess(saveScheme(newQuote)))) throw new Refused(notSaved());
      },
      isDone: async () => {
        const currentQuote = await read();
        return isSame(changeQuote(oldQuote, newQuote, currentQuote), currentQuote);
      },
      get undo() {
        return change(newQuote, oldQuote);
      },
    };
  };
  await runSteps(progress, after, async () => [change(before, after)]);
  // Only the phone has some of the fields.
  return changeQuote(before, after, await read().catch(() => sentQuote));
};

const notSaved = () => I18n.t('makeSchemes.solutionSaveFailedTry');
