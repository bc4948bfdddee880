import { reasonOf } from '../reasonOf';
import { I18n } from '../text/I18n';
import { sentences } from '../text/phrases';
import { isCalledOff } from './Canceled';
import { Unanswered } from './ensureSuccess';
import { type ChangeProgress, runSteps, type Step } from './runSteps';

/** `left`: the text that says what is made and what isn't, when it breaks off here. Empty: the step says so itself. */
export type Told = Step & { left?: string };

/** The user reads first what is `left`, and then why. */
export const saying = (left: string | undefined, error: unknown): unknown => {
  if (!left) return error;
  const text = sentences(I18n.t(left), isCalledOff(error) ? '' : reasonOf(error));
  return error instanceof Unanswered ? new Unanswered(text) : new Error(text);
};

/**
 * Whether a part of a change has yet to be made, or to be taken back. What may have been made counts, too; a step that has nothing to
 * look for only holds the way back.
 */
export const isHalfMade = ({ begun: { way, wayBack } = {} }: { begun?: ChangeProgress }): boolean =>
  !!wayBack?.left.length || !!way?.isOpen || !!way?.left[0]?.isBegun || !!way?.made.some(({ isDone }) => isDone);

/** As `runSteps`, for what the user has to end himself: when it breaks off, he reads what is left. */
export const runStepsAndReport = async (
  begun: ChangeProgress,
  wanted: unknown,
  settle: () => Promise<Told[]>,
): Promise<void> => {
  await runSteps(begun, wanted, settle).catch((error) => {
    const [next]: Told[] = begun.way?.left ?? [];
    throw saying(next?.left ?? (isHalfMade({ begun }) ? 'components.halfway' : ''), error);
  });
};

/** Steps that leave this behind when they fail. */
export const leaving = (left: string, steps: Told[]): Told[] => steps.map((step) => ({ left, ...step }));
