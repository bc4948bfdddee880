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
export const editStep = <T>(access: DocumentAccess<T>, edit: (document: T) => T, undo?: (document: T) => T): Step => ({
  run: () => readModifyWrite(access, edit),
  isDone: () => isChanged(access, edit),
  undo: undo && editStep(access, undo),
});

type StepState = {
  finished: Step[];
  remaining: Step[];
  /** The first of the remaining steps got no answer: it may have been made. */
  isUnanswered?: boolean;
};

/** How far a change has come. It is kept as long as the form is open. */
export type ChangeProgress = {
  /** What the user wanted when the steps were planned, as JSON. */
  wantedState?: string;
  steps?: StepState;
  /** The steps that undo an earlier attempt. */
  undoSteps?: StepState;
};

/**
 * Runs the remaining steps. Finished ones aren't checked again: if one has changed since, another user wanted it so.
 */
const runRemaining = async (steps: StepState): Promise<void> => {
  for (let [step] = steps.remaining; step; [step] = steps.remaining) {
    const wasMade = steps.isUnanswered && (await step.isDone?.());
    steps.isUnanswered = false;
    if (!wasMade) {
      await writeAndVerify(step.run, step.isDone).catch((error) => {
        steps.isUnanswered = error instanceof Unanswered;
        throw error;
      });
    }
    steps.finished.push(step);
    steps.remaining.shift();
  }
};

/** Returns the steps that undo the finished ones, and the next one if that was made, too, or in part. */
const undoStepsOf = async ({ finished, remaining: [next], isUnanswered }: StepState): Promise<StepState> => {
  const mayBeMade = next?.isBegun ?? (isUnanswered ? next?.isDone : undefined);
  const madeSteps = next && (await mayBeMade?.()) ? [...finished, next] : finished;
  return { finished: [], remaining: madeSteps.reverse().flatMap(({ undo }) => undo ?? []) };
};

/**
 * Makes a change that takes several writes, step by step. After a failure, the next call with the same `progress`
 * continues where it stopped; if the user wants something else by then (`wantedState`), the finished steps are undone
 * first. `planSteps` is called once and returns the steps. Each step reads again what it changes, and has to throw if
 * it is refused, as `atCloud` and `ensureSuccess` do. Its `isDone` is called only if no answer came.
 */
export const runSteps = async (
  progress: ChangeProgress,
  wantedState: unknown,
  planSteps: () => Promise<Step[]>,
): Promise<void> => {
  const wantedText = JSON.stringify(wantedState);
  if (progress.steps && progress.wantedState !== wantedText) {
    progress.undoSteps = await undoStepsOf(progress.steps);
    progress.steps = undefined;
  }
  if (progress.undoSteps) {
    await runRemaining(progress.undoSteps);
    progress.undoSteps = undefined;
  }
  progress.steps ??= { finished: [], remaining: await planSteps() };
  progress.wantedState = wantedText;
  await runRemaining(progress.steps);
  // The next call plans its steps anew.
  progress.steps = undefined;
};
