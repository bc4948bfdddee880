import { currentNav, innermostRoute, isOpen } from '#/core/navigation';

/** When the user last declined a question, by its subject. */
const refused = new Map<string, number>();

/** The screen below reads again as soon as it is in front, and would ask the same. */
const ASK_AGAIN_AFTER_MS = 1500;

export const noteRefusal = (about: string) => void refused.set(about, Date.now());

/**
 * Returns a function that tells whether the user may be asked something: not once he has left the current screen, nor
 * if he has just declined the same.
 */
export const whileHere = (about = '') => {
  const key = innermostRoute(currentNav())?.key;
  const isRefused = Date.now() - (refused.get(about) ?? 0) < ASK_AGAIN_AFTER_MS;
  return () => !isRefused && (!key || isOpen(key));
};
