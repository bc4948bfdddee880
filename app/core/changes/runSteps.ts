import { Unanswered } from '#/core/changes/ensureSuccess';
import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { writeAndVerify } from '#/core/changes/writeAndVerify';

/** One step of a change that takes several writes. */
export type Step = {
  run: () => Promise<unknown>;
  isDone?: () => Promise<boolean>;
  /** For a step of several writes: returns whether some of them are made. */
  isBegun?: () => Promise<boolean>;
  undo?: Step;
};

/** Returns a step that changes a part of a document that is written whole. */
export const editing = <T>(
  whole: DocumentAccess<T>,
  edit: (currentItem: T) => T,
  undo?: (currentItem: T) => T,
): Step => ({
  run: () => readModifyWrite(whole, edit),
  isDone: () => isChanged(whole, edit),
  undo: undo && editing(whole, undo),
});

type StepState = {
  made: Step[];
  left: Step[];
  /** The first of the steps that are left got no answer: it may have been made. */
  isOpen?: boolean;
};

/** How far a change has come. It is kept as long as the form is open. */
export type ChangeProgress = {
  /** What the user wanted, as JSON. */
  wish?: string;
  way?: StepState;
  /** The steps that undo an earlier attempt. */
  wayBack?: StepState;
};

/** Runs the steps that are left. Finished steps aren't checked again: if one has changed since, another user wanted it so. */
const runRemaining = async (way: StepState): Promise<void> => {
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

const undoStepsOf = async ({ made, left: [next], isOpen }: StepState): Promise<StepState> => {
  const look = next?.isBegun ?? (isOpen ? next?.isDone : undefined);
  const steps = next && (await look?.()) ? [...made, next] : made;
  return { made: [], left: steps.reverse().flatMap(({ undo }) => undo ?? []) };
};

/**
 * Runs the steps of a change. After a failure, the next call continues where it stopped. `settle` works out the steps once;
 * each step reads again what it changes. If `wanted` has changed since, the finished steps are undone first. A refusal has to
 * fail a step, so steps use `atCloud` and `ensureSuccess`; `runSteps` calls `isDone` only if no answer came.
 */
export const runSteps = async (
  progress: ChangeProgress,
  wanted: unknown,
  settle: () => Promise<Step[]>,
): Promise<void> => {
  const wish = JSON.stringify(wanted);
  if (progress.way && progress.wish !== wish) {
    progress.wayBack = await undoStepsOf(progress.way);
    progress.way = undefined;
  }
  if (progress.wayBack) {
    await runRemaining(progress.wayBack);
    progress.wayBack = undefined;
  }
  progress.way ??= { made: [], left: await settle() };
  progress.wish = wish;
  await runRemaining(progress.way);
  // The next call works out its steps anew.
  progress.way = undefined;
};
