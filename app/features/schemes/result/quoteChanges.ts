import { hashKey } from '@tanstack/react-query';
import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { getRealPrice, getScheme, saveScheme } from '../making/schemeService';

/** Returns whether two values are equal, whatever the order of their fields. */
export const isSame = (value: unknown, other: unknown): boolean => hashKey([value]) === hashKey([other]);

type Rows = SchemeDeviceRow[];

/** Returns the row with the same number. */
const findRow = (rows: Rows, { index }: SchemeDeviceRow) => rows.find((row) => row.index === index);

const withoutNumber = (row: SchemeDeviceRow): SchemeDeviceRow => ({ ...row, index: 0 });

/** Returns the cloud's current rows with only the user's changes, which lead from `before` to `after`. */
const mergeRows = (before: Rows, after: Rows, current: Rows): Rows => {
  const changedRows = current.flatMap((row) => {
    const oldRow = findRow(before, row);
    const newRow = findRow(after, row);
    if (!oldRow) return row;
    return newRow ? { ...row, ...changedIn(newRow, oldRow) } : [];
  });
  // An earlier attempt may have stored some of the new rows already.
  const storedRows = current.filter((row) => !findRow(before, row)).map(withoutNumber);
  const isStored = (row: SchemeDeviceRow) => storedRows.some((storedRow) => isSame(storedRow, withoutNumber(row)));
  const addedRows = after.filter((row) => !findRow(before, row) && !isStored(row));
  return [...changedRows, ...addedRows];
};

/** Gives the user's own rows new numbers where another row has the same: another user may have added one. */
const renumber = (ownRows: Rows, devices: Rows): Rows => {
  const usedNumbers = new Set(devices.map(({ index }) => index));
  return ownRows.map((row): SchemeDeviceRow => {
    const index = usedNumbers.has(row.index) ? Math.max(...usedNumbers) + 1 : row.index;
    usedNumbers.add(index);
    return { ...row, index };
  });
};

/** Returns the cloud's current quote with only the user's changes, which lead from `before` to `after`. */
const mergeQuote = (before: SchemeResult, after: SchemeResult, current: SchemeResult): SchemeResult => {
  const { devices: devicesBefore, selfdefine_devices: ownRowsBefore, ...fieldsBefore } = before;
  const { devices: devicesAfter, selfdefine_devices: ownRowsAfter, ...fieldsAfter } = after;
  const devices = mergeRows(devicesBefore, devicesAfter, current.devices);
  const ownRows = mergeRows(ownRowsBefore ?? [], ownRowsAfter ?? [], current.selfdefine_devices ?? []);
  return {
    // A new quote has fields that only the phone knows. The first save sends them to the cloud.
    ...fieldsAfter,
    ...current,
    ...changedIn(fieldsAfter, fieldsBefore),
    devices,
    ...((ownRows.length || current.selfdefine_devices) &&
      ({ selfdefine_devices: renumber(ownRows, devices) } satisfies Partial<SchemeResult>)),
  };
};

/** Reads a quote with its cost prices. */
const getWithCost: typeof getScheme = async (id) => {
  const { realPriceResult: result, ...reply } = await getRealPrice(id);
  return { ...reply, result };
};

/**
 * Stores how the user has changed a quote from `before` to `after`, and returns the quote as it is then. What was
 * changed elsewhere meanwhile stays. `progress` lasts as long as the form: after a failure, the next call continues
 * there. `withCost`: the changes include cost prices.
 */
export const storeQuote = async (
  progress: ChangeProgress,
  before: SchemeResult,
  after: SchemeResult,
  withCost = false,
): Promise<SchemeResult> => {
  const readQuote = async () => {
    const { result } = await ensureSuccess((withCost ? getWithCost : getScheme)(before.schemeId));
    if (!result) throw new Error(notSaved());
    return result;
  };
  let lastSentQuote = after;
  /**
   * Returns a step that writes to the cloud's quote only what differs between `from` and `to`, and so keeps what others
   * have changed. Its `undo` writes the same difference backwards.
   */
  const changeStep = (from: SchemeResult, to: SchemeResult): Step => {
    // The cloud's quote before the write, and the one that was sent. Their rows may have other numbers than `from` and
    // `to`.
    let oldQuote = from;
    let newQuote = to;
    return {
      run: async () => {
        oldQuote = await readQuote().catch((error) => {
          // Without an answer to a read, nothing was written: the step has failed for certain.
          throw error instanceof Unanswered ? new Error(error.message) : error;
        });
        newQuote = mergeQuote(from, to, oldQuote);
        lastSentQuote = newQuote;
        if (!(await ensureSuccess(saveScheme(newQuote)))) throw new Refused(notSaved());
      },
      isDone: async () => {
        const currentQuote = await readQuote();
        // The change is stored if making it again would change nothing.
        return isSame(mergeQuote(oldQuote, newQuote, currentQuote), currentQuote);
      },
      get undo() {
        return changeStep(newQuote, oldQuote);
      },
    };
  };
  await runSteps(progress, after, async () => [changeStep(before, after)]);
  // Only the phone has some of the fields.
  return mergeQuote(before, after, await readQuote().catch(() => lastSentQuote));
};

const notSaved = () => I18n.t('makeSchemes.solutionSaveFailedTry');
