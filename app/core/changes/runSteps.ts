import { Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { writeAndVerify } from '#/core/changes/writeAndVerify';

/** One write of a change that takes several. */
export type Step = {
  run: () => Promise<unknown>;
  /** Looks whether it has been made. */
  isDone?: () => Promise<boolean>;
  /** Whether a part of it has been made, where it has several. */
  isBegun?: () => Promise<boolean>;
  /** What takes it back. */
  undo?: Step;
};

/** Changes a part of something that is written whole. */
export const editing = <T>(whole: DocumentAccess<T>, edit: (now: T) => T, undo?: (now: T) => T): Step => ({
  run: () => readModifyWrite(whole, edit),
  isDone: () => isChanged(whole, edit),
  undo: undo && editing(whole, undo),
});

/** `isOpen`: nobody knows yet whether the first of those left was made. */
type Way = { made: Step[]; left: Step[]; isOpen?: boolean };

/** How far a change has come. It lasts as long as its form. */
export type ChangeProgress = { wish?: string; way?: Way; wayBack?: Way };

/** Takes the steps that are left. What has ended isn't looked at again: if it is different since, a colleague wanted it so. */
const runRemaining = async (way: Way): Promise<void> => {
  for (let [next] = way.left; next; [next] = way.left) {
    const wasMade = way.isOpen && (await next.isDone?.());
    way.isOpen = false;
    if (!wasMade) {
      await writeAndVerify(next.run, next.isDone).catch((error) => {
        way.isOpen = error instanceof Unanswered;
        throw error;
      });
    }
    way.made.push(next);
    way.left.shift();
  }
};

const undoStepsOf = async ({ made, left: [next], isOpen }: Way): Promise<Way> => {
  const look = next?.isBegun ?? (isOpen ? next?.isDone : undefined);
  const steps = next && (await look?.()) ? [...made, next] : made;
  return { made: [], left: steps.reverse().flatMap(({ undo }) => undo ?? []) };
};

/**
 * Makes a change of several steps, and goes on at the next press where it broke off. `settle` works the steps out, once, from
 * what the user saw and wants; each reads afresh before it writes. Wants he something else by now, what was made is taken back
 * first. In the steps a refusal stands: they use `atCloud` and `ensureSuccess`, and leave the looking to their `isDone`.
 */
export const runSteps = async (
  begun: ChangeProgress,
  wanted: unknown,
  settle: () => Promise<Step[]>,
): Promise<void> => {
  const wish = JSON.stringify(wanted);
  if (begun.way && begun.wish !== wish) {
    begun.wayBack = await undoStepsOf(begun.way);
    begun.way = undefined;
  }
  if (begun.wayBack) {
    await runRemaining(begun.wayBack);
    begun.wayBack = undefined;
  }
  begun.way ??= { made: [], left: await settle() };
  begun.wish = wish;
  await runRemaining(begun.way);
  // The next press begins with what is there now.
  begun.way = undefined;
};
