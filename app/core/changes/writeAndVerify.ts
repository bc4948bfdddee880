import { isCalledOff } from '#/core/changes/Canceled';
import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { isDisconnected } from '#/platform/reachability';

const CHECK_INTERVAL_MS = 2000;
const MAX_WAIT_MS = 20000;
const MAX_CHECKS = MAX_WAIT_MS / CHECK_INTERVAL_MS;

/** In an answer that has lost its list all looks deleted: a "yes" counts once it has come twice. */
const isSurelyDone = async (isDone: () => Promise<boolean>) => (await isDone()) && isDone();

/** Whether it was done; undefined when that couldn't be seen. One "no" isn't enough: what is under way shows late. */
const look = async (isDone: () => Promise<boolean>): Promise<boolean | undefined> => {
  const begin = Date.now();
  let hasDenied = false;
  for (let looks = 0; looks <= MAX_CHECKS && Date.now() - begin <= MAX_WAIT_MS; looks++) {
    const answer = await isSurelyDone(isDone).catch((error) => (isCalledOff(error) ? 'calledOff' : undefined));
    // Who doesn't want to sign in is not asked again.
    if (answer === 'calledOff') return undefined;
    if (answer || (answer === false && hasDenied)) return answer;
    hasDenied ||= answer === false;
    await commonDelay(CHECK_INTERVAL_MS);
  }
  return undefined;
};

const hasNoLine = () => isDisconnected().catch(() => false);

/** Without any connection nothing can have gone out: nobody has to look for it. */
const sent = async <T>(change: () => Promise<T>): Promise<T> => {
  const wasCutOff = hasNoLine();
  try {
    return await change();
  } catch (error) {
    const isUnsent = error instanceof Unanswered && (await wasCutOff) && (await hasNoLine());
    throw isUnsent ? new Error(I18n.t('components.noConnection')) : error;
  }
};

/**
 * Makes a change, and fails only if it isn't done or nobody can tell. When no answer came, `isDone` looks for everything that
 * was sent; then there is no answer to give. Who has no way to look learns that nobody knows.
 */
export const writeAndVerify = async <T>(
  change: () => Promise<T>,
  isDone?: () => Promise<boolean>,
): Promise<T | undefined> => {
  try {
    return await sent(change);
  } catch (error) {
    if (!(error instanceof Unanswered)) throw error;
    const answer = isDone && (await look(isDone));
    if (answer) return undefined;
    throw answer === false ? new Error(error.message) : new Unanswered();
  }
};

/** Sends what does no harm when it is done twice, until somebody answers. */
export const retryUntilAnswered = async <T>(send: () => Promise<T>): Promise<T> => {
  const begin = Date.now();
  for (let looks = 0; looks <= MAX_CHECKS && Date.now() - begin <= MAX_WAIT_MS; looks++) {
    try {
      return await sent(send);
    } catch (error) {
      // Who doesn't want to sign in is not asked again.
      if (looks && isCalledOff(error)) break;
      // Once something went out, only an answer tells.
      if (error instanceof Refused || !(looks || error instanceof Unanswered)) throw error;
    }
    await commonDelay(CHECK_INTERVAL_MS);
  }
  throw new Unanswered();
};

/** The same for what an earlier press may have done: `isDone` looks after a refusal, too. */
export const makeChange = async (change: () => Promise<unknown>, isDone?: () => Promise<boolean>): Promise<void> => {
  try {
    await writeAndVerify(change, isDone);
  } catch (error) {
    const wasDone = error instanceof Refused && !!isDone && (await isSurelyDone(isDone).catch(() => false));
    if (!wasDone) throw error;
  }
};

/** For what is followed in any case, such as a restart: whether an answer has confirmed it. A refusal fails. */
export const isConfirmed = async (change: Promise<unknown>): Promise<boolean> => {
  try {
    await change;
    return true;
  } catch (error) {
    if (error instanceof Unanswered) return false;
    throw error;
  }
};
