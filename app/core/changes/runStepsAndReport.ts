import { reasonOf } from '../reasonOf';
import { I18n } from '../text/I18n';
import { sentences } from '../text/phrases';
import { isCalledOff } from './Canceled';
import { Unanswered } from './ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from './runSteps';

export type ReportedStep = Step & {
  /** The key of a text that says what is made and what isn't, if this step fails. Empty: the step's own error says so. */
  left?: string;
};

/** Returns the error with the text of `left` before its reason. */
export const withLeftText = (left: string | undefined, error: unknown): unknown => {
  if (!left) return error;
  const text = sentences(I18n.t(left), isCalledOff(error) ? '' : reasonOf(error));
  return error instanceof Unanswered ? new Unanswered(text) : new Error(text);
};

/**
 * Returns whether a change may be half made: steps have been made, the next one may have begun, or an undo isn't finished.
 * Steps without `isDone` don't count: they are there only for their `undo`.
 */
export const isHalfMade = ({ progress: { way, wayBack } = {} }: { progress?: ChangeProgress }): boolean =>
  !!wayBack?.left.length || !!way?.isOpen || !!way?.left[0]?.isBegun || !!way?.made.some(({ isDone }) => isDone);

/** Like `runSteps`, for changes that the user has to finish himself: the error says what is left. */
export const runStepsAndReport = async (
  progress: ChangeProgress,
  wanted: unknown,
  settle: () => Promise<ReportedStep[]>,
): Promise<void> => {
  await runSteps(progress, wanted, settle).catch((error) => {
    const [next]: ReportedStep[] = progress.way?.left ?? [];
    throw withLeftText(next?.left ?? (isHalfMade({ progress }) ? 'components.halfway' : ''), error);
  });
};

/** Sets `left` for the steps that have none of their own. */
export const leaving = (left: string, steps: ReportedStep[]): ReportedStep[] =>
  steps.map((step) => ({ left, ...step }));
