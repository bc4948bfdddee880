import { isCalledOff } from '#/core/changes/Canceled';
import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { isDisconnected } from '#/platform/reachability';

const CHECK_INTERVAL_MS = 2000;
const MAX_WAIT_MS = 20000;
const MAX_CHECKS = MAX_WAIT_MS / CHECK_INTERVAL_MS;

/** Asks twice before it returns true: if an answer lacks its list, everything seems to be deleted. */
const isSurelyDone = async (isDone: () => Promise<boolean>) => (await isDone()) && isDone();

/**
 * Returns whether the change was made, or undefined if that can't be found out. Checks a first
 * "no" again: changes may show late.
 */
const findOutIfDone = async (isDone: () => Promise<boolean>): Promise<boolean | undefined> => {
  const startedAt = performance.now();
  let hasDenied = false;
  for (let checks = 0; checks <= MAX_CHECKS && performance.now() - startedAt <= MAX_WAIT_MS; checks++) {
    const answer = await isSurelyDone(isDone).catch((error) => (isCalledOff(error) ? 'calledOff' : undefined));
    // The user cancelled a question: don't ask again.
    if (answer === 'calledOff') return undefined;
    if (answer || (answer === false && hasDenied)) return answer;
    hasDenied ||= answer === false;
    await commonDelay(CHECK_INTERVAL_MS);
  }
  return undefined;
};

const isOffline = () => isDisconnected().catch(() => false);

/**
 * Makes a change. Without a connection, throws a plain error instead of `Unanswered`: nothing was
 * sent, so there is nothing to check.
 */
const attempt = async <T>(change: () => Promise<T>): Promise<T> => {
  const wasOffline = isOffline();
  try {
    return await change();
  } catch (error) {
    const isUnsent = error instanceof Unanswered && (await wasOffline) && (await isOffline());
    throw isUnsent ? new Error(I18n.t('components.noConnection')) : error;
  }
};

/**
 * Makes a change. If no answer comes, calls `isDone`: returns undefined if the change is there, throws if it isn't, and
 * throws `Unanswered` if that can't be found out. `isDone` must check everything that was sent.
 */
export const writeAndVerify = async <T>(
  change: () => Promise<T>,
  isDone?: () => Promise<boolean>,
): Promise<T | undefined> => {
  try {
    return await attempt(change);
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    const answer = isDone && (await findOutIfDone(isDone));
    if (answer) return undefined;
    throw answer === false ? new Error(error.message) : new Unanswered();
  }
};

/** Repeats a request until an answer comes, unless nothing was sent. Only for requests that may be carried out twice. */
export const retryUntilAnswered = async <T>(send: () => Promise<T>): Promise<T> => {
  const startedAt = performance.now();
  let mayHaveArrived = false;
  for (let tries = 0; tries <= MAX_CHECKS && performance.now() - startedAt <= MAX_WAIT_MS; tries++) {
    try {
      return await attempt(send);
    } catch (error) {
      mayHaveArrived ||= error instanceof Unanswered;
      // The user cancelled a question: don't ask again.
      if (mayHaveArrived && isCalledOff(error)) break;
      if (!mayHaveArrived || error instanceof Refused) throw error;
    }
    await commonDelay(CHECK_INTERVAL_MS);
  }
  throw new Unanswered();
};

/**
 * Like `writeAndVerify`, but also calls `isDone` after a refusal, and succeeds if the change is there:
 * an earlier press may have made it.
 */
export const makeChange = async (change: () => Promise<unknown>, isDone?: () => Promise<boolean>): Promise<void> => {
  try {
    await writeAndVerify(change, isDone);
  } catch (error) {
    const wasDone = error instanceof Refused && !!isDone && (await isSurelyDone(isDone).catch(() => false));
    if (!wasDone) throw error;
  }
};

/**
 * Returns false if no answer came, and throws if the change was refused. For changes whose progress is
 * shown in any case, such as a restart.
 */
export const isConfirmed = async (change: Promise<unknown>): Promise<boolean> => {
  try {
    await change;
    return true;
  } catch (error) {
    if (error instanceof Unanswered) return false;
    throw error;
  }
};
