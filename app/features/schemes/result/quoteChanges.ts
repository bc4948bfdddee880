import { hashKey } from '@tanstack/react-query';
import { ensureSuccess, Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { getRealPrice, getScheme, saveScheme } from '../making/schemeService';

/** Ignores the order of fields. */
export const isSame = (one: unknown, other: unknown): boolean => hashKey([one]) === hashKey([other]);

type Rows = SchemeDeviceRow[];

const find = (rows: Rows, { index }: SchemeDeviceRow) => rows.find((row) => row.index === index);

const unnumbered = (row: SchemeDeviceRow) => ({ ...row, index: 0 });

const changeList = (before: Rows, after: Rows, now: Rows): Rows => {
  const kept = now.flatMap((row) => {
    const was = find(before, row);
    const is = find(after, row);
    if (!was) return row;
    return is ? { ...row, ...changedIn(is, was) } : [];
  });
  // An earlier attempt may have stored some of the new rows already.
  const unknown = now.filter((row) => !find(before, row)).map(unnumbered);
  const added = after.filter((row) => !find(before, row) && !unknown.some((one) => isSame(one, unnumbered(row))));
  return [...kept, ...added];
};

/** Returns the cloud's current quote with only the user's changes. */
const changeQuote = (before: SchemeResult, after: SchemeResult, now: SchemeResult): SchemeResult => {
  const { devices, selfdefine_devices: own, ...rest } = after;
  const { devices: devicesBefore, selfdefine_devices: ownBefore, ...restBefore } = before;
  const devicesNow = changeList(devicesBefore, devices, now.devices);
  const ownNow = changeList(ownBefore ?? [], own ?? [], now.selfdefine_devices ?? []);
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
    ...now,
    ...changedIn(rest, restBefore),
    devices: devicesNow,
    ...((numbered.length || now.selfdefine_devices) && { selfdefine_devices: numbered }),
  };
};

const getWithCost: typeof getScheme = async (id) => {
  const { realPriceResult: result, ...reply } = await getRealPrice(id);
  return { ...reply, result };
};

/**
 * Stores the user's changes and returns the resulting quote. `begun` belongs to the form. `withCost`: the changes include cost
 * prices.
 */
export const storeQuote = async (
  begun: ChangeProgress,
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
  let sent = after;
  const change = (from: SchemeResult, to: SchemeResult): Step => {
    // The cloud's quote before the write, and the one that was sent. Their rows may have other numbers than `from` and `to`.
    let [was, is] = [from, to];
    return {
      run: async () => {
        was = await read().catch((error) => {
          // Nothing was written yet, so the outcome isn't unknown.
          throw error instanceof Unanswered ? new Error(error.message) : error;
        });
        is = changeQuote(from, to, was);
        sent = is;
        if (!(await ensureSuccess(saveScheme(is)))) throw new Refused(notSaved());
      },
      isDone: async () => {
        const now = await read();
        return isSame(changeQuote(was, is, now), now);
      },
      get undo() {
        return change(is, was);
      },
    };
  };
  await runSteps(begun, after, async () => [change(before, after)]);
  // Only the phone has some of the fields.
  return changeQuote(before, after, await read().catch(() => sent));
};

const notSaved = () => I18n.t('makeSchemes.solutionSaveFailedTry');
