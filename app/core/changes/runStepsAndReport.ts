import { reasonOf } from '../reasonOf';
import { I18n } from '../text/I18n';
import { sentences } from '../text/phrases';
import { isCalledOff } from './Canceled';
import { Unanswered } from './ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from './runSteps';

export type ReportedStep = Step & {
  /**
   * The key of a text that says what is made and what isn't, if this step fails. Empty: the step's own error says so.
   */
  leftText?: string;
};

/** Returns the error with the text of the key `leftText` before its reason. */
export const withLeftText = (leftText: string | undefined, error: unknown): unknown => {
  if (!leftText) return error;
  const text = sentences(I18n.t(leftText), isCalledOff(error) ? '' : reasonOf(error));
  return error instanceof Unanswered ? new Unanswered(text) : new Error(text);
};

/**
 * Returns whether a change may be half made: steps have been made, the next one may have begun, or an undo isn't
 * finished. Steps without `isDone` don't count: they are there only for their `undo`.
 */
export const isHalfMade = ({ progress: { steps, undoSteps } = {} }: { progress?: ChangeProgress }): boolean => {
  if (undoSteps?.remaining.length) return true;
  if (!steps) return false;
  const mayHaveBegun = !!steps.isUnanswered || !!steps.remaining[0]?.isBegun;
  return mayHaveBegun || steps.finished.some(({ isDone }) => isDone);
};

/** Like `runSteps`, for changes that the user has to finish himself: the error says what is left. */
export const runStepsAndReport = async (
  progress: ChangeProgress,
  wantedState: unknown,
  planSteps: () => Promise<ReportedStep[]>,
): Promise<void> => {
  await runSteps(progress, wantedState, planSteps).catch((error) => {
    const [failedStep]: ReportedStep[] = progress.steps?.remaining ?? [];
    throw withLeftText(failedStep?.leftText ?? (isHalfMade({ progress }) ? 'components.halfway' : ''), error);
  });
};

/** Sets `leftText` for the steps that have none of their own. */
export const addLeftText = (leftText: string, steps: ReportedStep[]): ReportedStep[] =>
  steps.map((step) => ({ leftText, ...step }));
